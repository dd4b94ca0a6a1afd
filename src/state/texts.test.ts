import { afterEach, expect, test, vi } from 'vitest';
import { phoneTexts } from './texts';

vi.mock('@/src/platform/device-clock', () => ({ uses24HourClock: () => true }));
afterEach(() => void vi.unstubAllGlobals());

test('no 24-hour time is read from dates that still use the zone before a flight', () => {
  expect(phoneTexts().hour12).toBe(false);
  vi.stubGlobal('Temporal', { Now: { timeZoneId: () => 'Pacific/Marquesas' } });
  expect(phoneTexts().hour12).toBe(true);
});
