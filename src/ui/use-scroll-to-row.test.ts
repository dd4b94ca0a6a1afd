// @vitest-environment jsdom
import { renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { useScrollToRow } from './use-scroll-to-row';

const layoutOf = (height: number) => ({ nativeEvent: { layout: { height } } }) as never;

test('a list with fields shows its row as it opens, and stays there when the keyboard comes', () => {
  const scrollTo = vi.fn();
  const { result } = renderHook(() => useScrollToRow({ current: { scrollTo } }, true));
  result.current.onList(layoutOf(460));
  result.current.onRow(500);
  expect(scrollTo).toHaveBeenCalledExactlyOnceWith({ y: 50, animated: false });
  result.current.onList(layoutOf(140)); // the keyboard
  result.current.onRow(540); // a note above the row
  expect(scrollTo).toHaveBeenCalledOnce();
});
