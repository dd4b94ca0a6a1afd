// @vitest-environment jsdom
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createI18n } from '@/core/text/i18n';
import { useSync } from './use-sync';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const minute = () => act(() => vi.advanceTimersByTimeAsync(60_000));

test('a job runs when its key changes, and by itself again until it has succeeded', async () => {
  const i18n = createI18n();
  const job = vi.fn<() => Promise<void>>().mockResolvedValue();
  const { rerender } = renderHook(({ key }) => useSync('test', key, i18n, job), {
    initialProps: { key: null as string | null },
  });
  await minute();
  expect(job).toHaveBeenCalledTimes(0);

  job.mockRejectedValueOnce(new Error('refused')).mockRejectedValueOnce(new Error('refused'));
  rerender({ key: 'cairo' });
  await minute();
  await minute();
  expect(job).toHaveBeenCalledTimes(3);
  await minute();
  rerender({ key: 'cairo' });
  expect(job).toHaveBeenCalledTimes(3);
  rerender({ key: 'london' });
  expect(job).toHaveBeenCalledTimes(4);
});
