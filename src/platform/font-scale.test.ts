// @vitest-environment jsdom
import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';

test('a text re-renders with another text size, not with each size of the window', async () => {
  const { useFontScale } = await vi.importActual<typeof import('./font-scale')>('./font-scale.ts');
  const draw = vi.fn(useFontScale);
  renderHook(draw);
  act(() => void window.dispatchEvent(new Event('resize')));
  expect(draw).toHaveBeenCalledOnce();
});
