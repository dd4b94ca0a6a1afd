// @vitest-environment jsdom
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { hifz } from '../hifz';
import { useMarking } from './use-marking';

afterEach(cleanup);

test('a part that goes well after all needn’t be repeated tomorrow', () => {
  const parts = [
    { surah: 98, from: 1, to: 8 },
    { surah: 99, from: 6, to: 8 },
  ];
  const { result } = renderHook(() => useMarking('old', parts, 20_000, () => {}));
  act(() => result.current.report('stumbled'));
  act(() => result.current.next?.onPress());
  act(() => result.current.report('stumbled'));
  expect(hifz.read().again.old?.portions).toEqual(parts);
  act(() => result.current.report('clean'));
  expect(hifz.read().again.old?.portions).toEqual([parts[0]]);
});
