// @vitest-environment node
import { expect, test, vi } from 'vitest';
import { inLondon, listed } from '@/core/masjid/sample';
import { readListed } from './lookup';

test('an app that stays open reads a masjid’s site once a day, for its times may have changed', async () => {
  const times = { vendor: 'page', fetchedAt: '2026-03-03T12:00:00Z', jumuah: [{ khutbah: 780 }] };
  const asked = vi.fn(async () => Response.json(times));
  vi.stubGlobal('fetch', asked);
  const readOn = (day: string) => {
    vi.setSystemTime(`${day}T12:00:00Z`);
    return readListed(listed('a'), inLondon());
  };
  for (const day of ['2026-03-03', '2026-03-03', '2026-03-10']) await readOn(day);
  expect(asked).toHaveBeenCalledTimes(2);
});
