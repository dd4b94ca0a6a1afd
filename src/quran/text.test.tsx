// @vitest-environment jsdom
import { renderHook, waitFor } from '@testing-library/react';
import { expect, test } from 'vitest';
import { quranText, useLayers } from './text';

test('a screen is redrawn when its texts have loaded, and learns if one can’t be loaded', async () => {
  const { result, rerender } = renderHook(useLayers, { initialProps: ['en', 'ar'] });
  expect(result.current).toBe('coming');
  await waitFor(() => expect(result.current).toBe('ready'), { timeout: 20_000 });
  expect(quranText.ayah('en', 1, 1)).not.toBe('');
  rerender(['ar', 'ur-roman']);
  await waitFor(() => expect(result.current).toBe('missing'));
  rerender(['ar']);
  expect(result.current).toBe('ready');
});
