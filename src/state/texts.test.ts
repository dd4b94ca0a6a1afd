import { afterEach, expect, test, vi } from 'vitest';
import { minutesLabel } from '@/core/text/date-forms';
import { phoneTexts } from './texts';

vi.mock('@/src/platform/device-clock', () => ({ uses24HourClock: () => true }));
afterEach(() => void vi.unstubAllGlobals());

test('after a flight times are written in the phone’s zone, though its dates still use the one before', () => {
  const madeBefore = phoneTexts();
  vi.stubGlobal('Temporal', { Now: { timeZoneId: () => 'Pacific/Marquesas' } });
  for (const i18n of [phoneTexts(), madeBefore]) {
    expect(i18n.time(new Date('2026-05-06T10:00Z'))).toBe('00:30');
    expect(minutesLabel(i18n, 13 * 60)).toBe('13:00');
  }
});
