import { expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { defaultDeviceRecords, defaultPersonRecords } from '@/core/document/records';
import { toCalcSettings } from '@/core/document/updaters';
import { addDays, type CivilDate, zoneInstant } from '@/core/prayer/civil-date';
import { dayEvents } from '@/core/prayer/day';
import { FARD, perPrayer } from '@/core/prayer/terms';
import { QuranText } from '@/core/quran/text';
import { curatedVerses } from '@/core/quran/verses';
import { movePhoneTo } from '@/core/test-setup';
import { createI18n } from '@/core/text/i18n';
import { ayahWidget } from './ayah';
import { adhanOfTappedCountdown, planCountdowns } from './countdowns';
import { nextRedraw, prayerWidget } from './prayer';
import { tasbihWidget, withWidgetTap } from './tasbih';

const MINUTE = 60_000;
const i18n = createI18n();
const text = new QuranText((_, answer) => answer(null));

const living = (label: string, lat: number, lng: number, zone: string): Settings => ({
  ...defaultSettings(),
  setupComplete: true,
  location: { label, lat, lng, zone },
  companion: { ...defaultSettings().companion, asked: true, level: 'full' },
});
const CAIRO = living('Cairo', 30.04, 31.24, 'Africa/Cairo');
const PLACES = [
  CAIRO,
  living('Oslo', 59.91, 10.75, 'Europe/Oslo'),
  living('Auckland', -36.85, 174.76, 'Pacific/Auckland'),
];

/** All prayers from a date on, as the calculation gives them. */
function prayersFrom(settings: Settings, first: CivilDate, days: number) {
  return Array.from({ length: days }, (_, day) => addDays(first, day)).flatMap((date) => {
    const times = dayEvents(date, toCalcSettings(settings));
    return FARD.map((prayer) => ({ date, prayer, at: times[prayer], times }));
  });
}

test.each(PLACES)('in $location.label the prayer widget is right at every minute of a year', (settings) => {
  movePhoneTo(settings.location.zone ?? 'UTC');
  const prayers = prayersFrom(settings, '2026-01-01', 366);
  const wrong: string[] = [];
  for (const [n, { prayer, at, times }] of prayers.slice(0, -1).entries()) {
    const next = prayers[n + 1];
    // It says the same from one of these minutes to the next; in between, some minute stands for the others.
    const between = Number(at) + 20 * MINUTE + ((Number(next.at) - Number(at)) * (n % 7)) / 8;
    const moments: [number, string, typeof next][] = [
      [Number(at), 'NOW', prayers[n]],
      [Number(at) + 20 * MINUTE - 1, 'NOW', prayers[n]],
      [Number(at) + 20 * MINUTE, 'Next', next],
      [Math.min(between, Number(next.at) - MINUTE), 'Next', next],
      [Number(next.at) - 1, 'Next', next],
    ];
    for (const [moment, label, shown] of moments) {
      const view = prayerWidget(new Date(moment), settings, i18n);
      const wanted = [label, i18n.prayer(shown.prayer), i18n.time(shown.at)].join();
      const rows = FARD.map((name) => `${i18n.clockTime(shown.times[name])}${name === shown.prayer}`).join();
      if (
        typeof view === 'string' ||
        [view.label, view.prayer, view.time].join() !== wanted ||
        view.rows.map(({ time, marked }) => `${time}${marked}`).join() !== rows
      )
        wrong.push(`${new Date(moment).toISOString()} ${prayer}: ${JSON.stringify(view)}, not ${wanted}`);
    }
    expect(times).toBeDefined();
  }
  expect(wrong.slice(0, 3)).toEqual([]);
});

test.each(PLACES)('in $location.label no widget with times grows old between two drawings', (settings) => {
  movePhoneTo(settings.location.zone ?? 'UTC');
  const adhan = { ...settings.adhan, delayMinutes: perPrayer(() => 30) };
  const counting = { ...settings, adhan, hijriAtMaghrib: true };
  let drawnAt = new Date('2026-02-14T12:00Z'); // four days before Ramadan
  const end = Number(drawnAt) + 7 * 24 * 60 * MINUTE;
  while (Number(drawnAt) < end) {
    const next = nextRedraw(drawnAt, counting) ?? drawnAt;
    expect(Number(next)).toBeGreaterThan(Number(drawnAt));
    const lastMoment = new Date(Number(next) - 1);
    const drawn = (at: Date) => [
      prayerWidget(at, counting, i18n),
      tasbihWidget(at, counting, defaultDeviceRecords(), i18n),
    ];
    expect(drawn(lastMoment)).toEqual(drawn(drawnAt));
    drawnAt = next;
  }
  expect(nextRedraw(drawnAt, { ...counting, setupComplete: false })).toBeNull();
});

test('without a place, or times for it, the widgets say so', () => {
  const fresh = defaultSettings();
  const nowhere = { ...CAIRO, location: { label: '', lat: 99, lng: 0 } };
  const now = new Date('2026-05-10T12:00Z');
  expect([fresh, nowhere].map((settings) => prayerWidget(now, settings, i18n))).toEqual([
    'Open Velmo to set your city',
    'Prayer times can’t be calculated for this location. Check Settings.',
  ]);
  expect(tasbihWidget(now, fresh, defaultDeviceRecords(), i18n)).toEqual({
    rest: 'Open Velmo to set your city',
    next: '',
  });
  const sources = { verses: curatedVerses(), text };
  expect(ayahWidget(now, nowhere, i18n, sources).heading).toBe('AYAH OF THE DAY');
  expect(ayahWidget(now, fresh, i18n, { ...sources, verses: [] }).link).toBe('velmo://?mode=ayah');
});

test('the ayah widget has the companion’s word in its hours, and each opens what it shows', () => {
  movePhoneTo('Africa/Cairo');
  const sources = { verses: curatedVerses(), text };
  const shown = (date: CivilDate, hour: number, settings = CAIRO) => {
    const at = zoneInstant(date, hour * 60, 'Africa/Cairo');
    const { heading, link, reference, arabic, mushaf } = ayahWidget(at, settings, i18n, sources);
    // Only a dua is drawn in another font than the mushaf's.
    expect(mushaf).toBe(arabic !== '' && !heading.startsWith('Tonight'));
    const place = /surah\/(\d+)\?ayah=(\d+)/.exec(link);
    return [heading, place ? reference.includes(`${place[1]}:${place[2]}`) : link];
  };
  expect([9, 13, 18].map((hour) => shown('2026-05-10', hour))).toEqual([
    ['After Fajr · a question to carry', 'velmo://'],
    ['After Dhuhr · this morning’s question', true],
    ['After Dhuhr · this morning’s question', true],
  ]);
  // The verse stays until fajr, when the next question comes.
  expect([shown('2026-05-11', 3), shown('2026-05-11', 5)]).toEqual([
    shown('2026-05-10', 18),
    ['After Fajr · a question to carry', 'velmo://'],
  ]);
  // The 21st night of Ramadan 1447; its dua leads to the surah of that night.
  expect(shown('2026-03-09', 22)[0]).toBe('Tonight · the 21st night');
  const quiet = { ...CAIRO, companion: { ...CAIRO.companion, level: 'quiet' as const } };
  expect([shown('2026-05-10', 9, quiet), shown('2026-03-09', 22, quiet)]).toEqual([
    ['AYAH OF THE DAY', true],
    ['AYAH OF THE DAY', true],
  ]);
});

test('a tap on the tasbih widget counts once, on the ring under way, and only for the prayer that it shows', () => {
  const [dhuhr, asr] = prayersFrom(CAIRO, '2026-05-10', 1).slice(1, 3);
  const after = (minutes: number) => new Date(Number(dhuhr.at) + minutes * MINUTE);
  const window = '2026-05-10:dhuhr';
  const tap = (records = defaultDeviceRecords(), now = after(5), of: unknown = window) =>
    withWidgetTap(records, of, now, CAIRO);
  let records = defaultDeviceRecords();
  for (let count = 0; count < 120; count += 1) records = tap(records);
  expect(records.tasbih).toEqual({ window, counts: [33, 33, 34] });

  const once = tap();
  expect(once.tasbih?.counts).toEqual([1, 0, 0]);
  expect(tap(once, after(45))).toBe(once);
  expect(tap(once, new Date(Number(asr.at) + MINUTE))).toBe(once);
  expect(tap(once, after(5), null)).toBe(once);
  expect(tasbihWidget(after(45), CAIRO, once, i18n)).toEqual({
    rest: 'The rings come after each prayer',
    next: `Next · after Asr, ${i18n.time(asr.at)}`,
  });
});

test('each prayer of the week has its countdown, and iftar has one more', () => {
  movePhoneTo('Africa/Cairo');
  const now = zoneInstant('2026-02-20', 12 * 60 + 30, 'Africa/Cairo');
  const input = { settings: CAIRO, now, i18n, notificationsOn: true, records: defaultPersonRecords() };
  const plan = planCountdowns(input);
  const [maghrib] = prayersFrom(CAIRO, '2026-02-20', 1).slice(3);
  const at = Number(maghrib.at);
  const minutes = (time: number) => (time - at) / MINUTE;
  expect(
    plan
      .filter((notice) => notice.until >= at && notice.at <= at)
      .map((notice) => [minutes(notice.at), minutes(notice.until), notice.counts, notice.title, notice.body]),
  ).toEqual([
    [-30, 0, true, `Maghrib begins at ${i18n.time(maghrib.at)}`, ''],
    [0, 20, false, 'Maghrib · NOW', `Began at ${i18n.time(maghrib.at)}`],
    [-60, 0, true, `Iftar · ${i18n.time(maghrib.at)}`, 'Day 3 of Ramadan'],
    [0, 15, false, 'Bismillah', 'A time for your own dua. · Bukhari 5376 · Muslim 2022'],
  ]);
  expect(new Set(plan.map(({ id }) => id)).size).toBe(plan.length);
  expect(Math.max(...plan.map((notice) => notice.at))).toBeGreaterThan(Number(now) + 6.5 * 24 * 60 * MINUTE);
  expect(planCountdowns({ ...input, notificationsOn: false })).toEqual([]);
  const without = { ...CAIRO, adhan: { ...CAIRO.adhan, windowNotice: false } };
  expect(planCountdowns({ ...input, settings: without }).every(({ prayer }) => !prayer)).toBe(true);
});

test('a tapped countdown leads to the adhan while that is heard', () => {
  const [asr] = prayersFrom(CAIRO, '2026-05-10', 1).slice(2);
  const late = { ...CAIRO, adhan: { ...CAIRO.adhan, delayMinutes: perPrayer(() => 10) } };
  const off = { ...CAIRO, adhan: { ...CAIRO.adhan, enabled: perPrayer(() => false) } };
  const tap = (minutes: number, settings = CAIRO, prayer: unknown = '2026-05-10:asr') =>
    adhanOfTappedCountdown(
      prayer,
      new Date(Number(asr.at) + minutes * MINUTE),
      settings,
      defaultDeviceRecords(),
    );
  expect(Number(tap(1)?.at)).toBe(Number(asr.at));
  expect(Number(tap(11, late)?.at)).toBe(Number(asr.at) + 10 * MINUTE);
  expect([tap(-3), tap(15), tap(1, late), tap(1, off), tap(1, CAIRO, ''), tap(1, defaultSettings())]).toEqual(
    Array(6).fill(null),
  );
});
