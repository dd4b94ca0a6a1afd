import { afterEach, expect, test, vi } from 'vitest';
import { createI18n } from '@/core/text/i18n';
import { location } from '@/src/platform/location';
import { openCities } from './cities';
import { nameOfFix } from './locate';

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('far from any city, a place can be used although the phone’s geocoder doesn’t answer', async () => {
  await openCities();
  vi.useFakeTimers();
  vi.spyOn(location, 'namesAt').mockReturnValue(new Promise(() => {}));
  const named = nameOfFix({ lat: -40, lng: -120 }, createI18n());
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await named).toEqual({ label: 'Custom location', country: null });
});
