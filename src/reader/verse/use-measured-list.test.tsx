// @vitest-environment jsdom
import { renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { useMeasuredList } from './use-measured-list';
import type { Rows } from './use-rows';

vi.mock('@/src/platform/after-layout', () => vi.importActual('../../platform/after-layout.ts'));

test('a scroll that still waits for the layout doesn’t move the list that started again meanwhile', async () => {
  const { result } = renderHook(() => useMeasuredList(0, 0, { pause: () => {} } as Rows));
  const { listRef, scrollTo } = result.current;
  const scrolled: string[] = [];
  const list = (name: string) =>
    ({ scrollTo: () => scrolled.push(name) }) as unknown as typeof listRef.current;
  listRef.current = list('before');
  scrollTo(5000, false);
  listRef.current = list('started again');
  await vi.waitFor(() => expect(scrolled).toEqual(['before']));
});

test('a scroll that still glides is reported before the jump that ends it', () => {
  const told: string[] = [];
  const restartAt = (ayah: number) => told.push(`jump to ${ayah}`);
  const { result } = renderHook(() =>
    useMeasuredList(0, 0, { elements: new Map(), restartAt } as unknown as Rows),
  );
  const { userScroll, goTo } = result.current;
  userScroll.hold(true);
  userScroll.move(() => told.push('glide'));
  goTo(200);
  expect(told).toEqual(['glide', 'jump to 200']);
});
