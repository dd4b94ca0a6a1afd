import { expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { masjidOf } from '@/core/document/masjid';
import { fridayOf } from '@/core/document/masjid-times';
import { toCalcSettings } from '@/core/document/updaters';
import { computePrayerContext } from '@/core/prayer/context';
import { timelineView } from '@/core/stage/timeline';
import { movePhoneTo } from '@/core/test-setup';
import { createI18n } from '@/core/text/i18n';
import { prayerTimesView } from './prayer-times';

movePhoneTo('Europe/London');
const i18n = createI18n('en-GB', undefined, { clock: '24' });
const settings: Settings = {
  ...defaultSettings(),
  location: { label: 'London', lat: 51.5, lng: -0.12, zone: 'Europe/London' },
  school: 'shafii',
  friday: fridayOf({ masjid: 'An-Noor', sessions: [{ khutbah: 780, prayer: 800 }] }),
  masjid: masjidOf({ iqamah: { isha: { mode: 'after', minutes: 15 } } }),
};
const contextAt = (clock: string) => computePrayerContext(new Date(`${clock}:00Z`), toCalcSettings(settings));

// Dhuhr is at 12:11 and asr at 14:04, maghrib's shown time ends with the red twilight at 17:43.
test.each([
  ['2026-01-16T00:30', 'next - - - -', 0, 'next secondary - - - -', 1],
  ['2026-01-16T13:07', 'past on next - -', 0.374, 'past secondary,past now next - -', 2],
  ['2026-01-16T17:50', 'past past past past next', 0.943, 'past secondary,past past past past next', 2],
  ['2026-01-16T22:00', 'past past past past on', 1, 'past secondary,past past past past now', 2],
])('at %s the line and the table show the same prayer', (clock, slots, progress, rows, nightRows) => {
  const context = contextAt(clock);
  const line = timelineView(context, i18n);
  const table = prayerTimesView(context, settings, i18n);
  expect(line.slots.map(({ state }) => state || '-').join(' ')).toBe(slots);
  expect(line.progress).toBeCloseTo(progress, 2);
  const classes = table.rows.map((row) => row.classes.join().replaceAll('is-', '') || '-');
  expect(classes.join(' ')).toBe(rows);
  expect(table.night).toHaveLength(nightRows);
});

test('a Friday’s table names the first session, what comes next and how the times are worked out', () => {
  const table = prayerTimesView(contextAt('2026-01-16T11:06'), settings, i18n);
  expect(table.rows[2]).toMatchObject({ label: 'Dhuhr', iqamah: '13:20', tag: 'IN 1H 05M' });
  expect([table.timeHeading, table.iqamahHeading]).toEqual(['Begins', 'Iqamah']);
  expect(table.meta).toBe('London · Muslim World League · Shafi’i');
  expect(table.dateLine).toMatch(/^27 Rajab 1447.* · Friday.*16 January$/);
});
