// @vitest-environment jsdom
import { afterEach, expect, test } from 'vitest';
import { deviceZoneEpoch } from '@/core/prayer/civil-date';
import { phoneZone } from '@/src/state/phone-clock';

const home = process.env.TZ;
afterEach(() => {
  if (home) process.env.TZ = home;
  else delete process.env.TZ;
});

test('a journey is noticed also if nothing has shown a time before it', async () => {
  process.env.TZ = 'Europe/London';
  await import('./start-up');
  const before = deviceZoneEpoch();
  process.env.TZ = 'Asia/Kolkata';
  phoneZone();
  expect(deviceZoneEpoch()).toBe(before + 1);
});
