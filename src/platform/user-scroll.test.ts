// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';

test('a list is let go when Android has taken the finger away for its swipe home', async () => {
  const { userScrollProps } = await vi.importActual<typeof import('./user-scroll')>('./user-scroll.ts');
  const told: boolean[] = [];
  const { onScrollBeginDrag } = userScrollProps((holds) => told.push(holds));
  onScrollBeginDrag();
  document.dispatchEvent(new Event('visibilitychange')); // no `onScrollEndDrag` comes
  expect(told).toEqual([true, false]);
});
