import { afterEach, expect, test, vi } from 'vitest';
import { deviceZoneEpoch } from '@/core/prayer/civil-date';
import { phoneHour12, phoneZone, phoneZoneName, setDateZoneReset } from './phone-clock';

const home = process.env.TZ;
afterEach(() => {
  if (home) process.env.TZ = home;
  else delete process.env.TZ;
});

test.each([
  [true, 'h12', false],
  [false, 'h23', true],
  [null, 'h23', false],
  [null, 'h24', false],
  [null, 'h11', true],
  [null, undefined, true],
])('24 hours chosen: %s, language: %s, so 12 hours: %s', (chosen, language, hour12) => {
  expect(phoneHour12(chosen, language)).toBe(hour12);
});

test('a journey and summer time are told once each', () => {
  const resets = vi.fn(() => true);
  setDateZoneReset(resets);
  const winter = new Date('2024-01-15T12:00:00Z');
  const summer = new Date('2024-07-15T12:00:00Z');
  const seen = (at: Date) => [phoneZone(at), resets.mock.calls.length, deviceZoneEpoch() - before];

  process.env.TZ = 'America/Chicago';
  const before = deviceZoneEpoch();
  expect(seen(winter)).toEqual(['America/Chicago|360', 0, 0]);
  expect(seen(summer)).toEqual(['America/Chicago|300', 1, 1]);
  process.env.TZ = 'Europe/Paris';
  expect(seen(summer)).toEqual(['Europe/Paris|-120', 2, 2]);
  expect(seen(summer)).toEqual(['Europe/Paris|-120', 2, 2]);
  expect(phoneZoneName(summer)).toBe('Europe/Paris');
});

test("where the engine's dates stay behind, the change is still told", () => {
  process.env.TZ = 'Europe/Paris';
  phoneZone();
  setDateZoneReset(() => false);
  const before = deviceZoneEpoch();
  process.env.TZ = 'Asia/Karachi';
  phoneZone();
  expect(deviceZoneEpoch()).toBe(before + 1);
});
