// @vitest-environment jsdom
import type { NativeGesture } from 'react-native-gesture-handler';
import { expect, test, vi } from 'vitest';

test('a list scrolls on when the finger leaves it, as it does without gestures around it', async () => {
  const { PanAwareScroll } =
    await vi.importActual<typeof import('./pan-aware-scroll')>('./pan-aware-scroll.tsx');
  const { gesture } = PanAwareScroll({ pans: [], children: <></> }).props as { gesture: NativeGesture };
  expect(gesture.config.shouldCancelWhenOutside).toBe(false); // Android's own default for such a gesture is true
});
