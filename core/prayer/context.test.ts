import { afterEach, expect, test } from 'vitest';
import { movePhoneTo } from '@/core/test-setup';
import { addDays, zoneInstant } from './civil-date';
import {
  adhanEvents,
  computeNight,
  computePrayerContext,
  maxAdhanDelays,
  nightLength,
  type PrayerStart,
} from './context';
import { dayEvents } from './day';
import { type CalcSettings, FARD, perPrayer } from './terms';

const MINUTE = 60_000;
const LONDON: CalcSettings = {
  location: { lat: 51.5, lng: -0.12, zone: 'Europe/London' },
  method: 'mwl',
  school: 'hanafi',
  adjustments: perPrayer(() => 0),
  fajrDisplayEnd: 'isfar',
  isfarMinutes: 20,
  upcomingMinutes: 30,
};
const SHAFII: CalcSettings = { ...LONDON, school: 'shafii' };
const EVERY_ADHAN = { enabled: perPrayer(() => true), delayMinutes: perPrayer(() => 0) };

afterEach(() => movePhoneTo('UTC'));

const later = (instant: Date, minutes: number) => new Date(Number(instant) + minutes * MINUTE);

const same = (one: PrayerStart, other: PrayerStart) =>
  one.prayer === other.prayer && Number(one.start) === Number(other.start);

test.each([
  ['clocks going forward', 'Europe/London', 51.5, -0.12, 'Europe/London', '2026-03-28'],
  ['clocks going back', 'Europe/London', 51.5, -0.12, 'Europe/London', '2026-10-24'],
  ['clocks going back, seen from afar', 'Asia/Tokyo', 40.7, -74, 'America/New_York', '2026-10-31'],
  ['clocks changing at midnight', 'Europe/London', -33.45, -70.67, 'America/Santiago', '2026-09-05'],
  ['white nights', 'Europe/Oslo', 59.9, 10.7, 'Europe/Oslo', '2026-06-20'],
  ['the first nights without sunset', 'Europe/Oslo', 69.65, 18.96, 'Europe/Oslo', '2026-05-15'],
  ['the last nights without sunset', 'Europe/Oslo', 69.65, 18.96, 'Europe/Oslo', '2026-07-25'],
  ['the polar night', 'Europe/Oslo', 69.65, 18.96, 'Europe/Oslo', '2026-12-20'],
  ['a calendar ahead of the sun', 'America/New_York', -13.83, -171.77, 'Pacific/Apia', '2026-03-10'],
  ['the eve of the date line', 'America/New_York', -18.14, 178.44, 'Pacific/Fiji', '2026-09-20'],
  ['no zone, far behind the phone', 'Pacific/Auckland', 40.7, -74, '', '2026-04-03'],
  ['no zone, half a world ahead of the phone', 'America/New_York', 21, 105.8, '', '2026-03-07'],
])('minute by minute, one prayer follows the other: %s', (_name, phone, lat, lng, zone, date) => {
  movePhoneTo(phone);
  const calc = { ...SHAFII, location: { lat, lng, zone } };
  const start = zoneInstant(date, 0, zone);
  const holes: string[] = [];
  let changes = 0;
  let last = computePrayerContext(start, calc);
  for (let minute = 1; minute <= 4 * 1440; minute += 1) {
    const context = computePrayerContext(later(start, minute), calc);
    const changed = context.at >= last.next.start;
    const follower = FARD[(FARD.indexOf(last.next.prayer) + 1) % FARD.length];
    const goesOn = changed
      ? same(context.previous, last.next) && context.next.prayer === follower
      : same(context.previous, last.previous) && same(context.next, last.next);
    if (!goesOn || context.msUntilNext <= 0) holes.push(context.at.toISOString());
    if (changed) changes += 1;
    last = context;
  }
  expect(holes).toEqual([]);
  expect(Math.abs(changes - 4 * FARD.length)).toBeLessThanOrEqual(2);
});

test.each([
  // The hours of fajr, dhuhr, asr, maghrib and isha, each well within its time. Two days have a change of clocks.
  ['Europe/London', 51.5, -0.12, '2026-03-29', [6, 14, 18.5, 20, 23]],
  ['America/Chicago', 41.88, -87.63, '2026-11-01', [5.5, 14, 16, 17.5, 23]],
  ['Pacific/Apia', -13.83, -171.77, '2026-03-29', [5.75, 14, 17.5, 19, 23]],
  ['Asia/Kathmandu', 27.72, 85.32, '2026-03-29', [5.25, 14, 17.5, 19, 23]],
])('a person in %s would say the same', (zone, lat, lng, date, hours) => {
  movePhoneTo('Asia/Tokyo');
  const calc = { ...LONDON, location: { lat, lng, zone } };
  const contextAt = (hour: number) => computePrayerContext(zoneInstant(date, hour * 60, zone), calc);
  expect(hours.map((hour) => contextAt(hour).current?.prayer)).toEqual(FARD);
  expect(contextAt(1).current?.prayer).toBe('isha');
  expect(contextAt(9).current).toBeNull();
  expect(contextAt(0).today.date).toBe(date);
});

const day = dayEvents('2026-03-10', SHAFII);
const redTwilight = day.redTwilight ?? day.isha;

test.each([
  ['as fajr begins', day.fajr, 0, LONDON, 'CURRENT_FARD_PRAYER', 'fajr', true],
  ['as the sky is bright', day.sunrise, -20, LONDON, 'SUNRISE_GAP', undefined, true],
  [
    'the same, shown until sunrise',
    day.sunrise,
    -20,
    { ...LONDON, fajrDisplayEnd: 'sunrise' as const },
    'CURRENT_FARD_PRAYER',
    'fajr',
    true,
  ],
  ['at sunrise', day.sunrise, 0, LONDON, 'SUNRISE_GAP', undefined, false],
  ['half an hour before dhuhr', day.dhuhr, -30, LONDON, 'UPCOMING_PRAYER', undefined, false],
  ['in the last minutes of asr', day.maghrib, -10, LONDON, 'UPCOMING_PRAYER', 'asr', false],
  [
    'after the red twilight',
    redTwilight,
    0,
    { ...SHAFII, upcomingMinutes: 5 },
    'BETWEEN_WINDOWS',
    undefined,
    false,
  ],
  [
    'the same, for hanafis',
    redTwilight,
    0,
    { ...LONDON, upcomingMinutes: 5 },
    'CURRENT_FARD_PRAYER',
    'maghrib',
    false,
  ],
] as const)('%s', (_name, from, minutes, calc, state, current, fajrCanBePrayed) => {
  const context = computePrayerContext(later(from, minutes), calc);
  expect(context.state).toBe(state);
  expect(context.current?.prayer).toBe(current);
  expect(context.isNoCurrentFard).toBe(!current);
  expect(context.fajrStillValid || context.current?.prayer === 'fajr').toBe(fajrCanBePrayed);
});

test('the night runs from maghrib to fajr, on both sides of midnight', () => {
  const tomorrow = dayEvents('2026-03-11', LONDON);
  const night = computeNight(day.maghrib, tomorrow.fajr);
  for (const at of [day.dhuhr, day.isha, new Date('2026-03-11T02:00Z')]) {
    expect(computePrayerContext(at, LONDON).night).toEqual(night);
  }
  const before = computePrayerContext(later(night.lastThird, -1), LONDON);
  expect([before.qiyamEligible, before.inLastThird]).toEqual([true, false]);
  expect(computePrayerContext(night.lastThird, LONDON).inLastThird).toBe(true);
  expect(computePrayerContext(tomorrow.fajr, LONDON)).toMatchObject({
    qiyamEligible: false,
    inLastThird: false,
  });

  const tehran = { ...LONDON, method: 'tehran' as const };
  const { maghrib, nightStart } = dayEvents('2026-03-10', tehran);
  const fromSunset = computePrayerContext(maghrib, tehran).night;
  expect(fromSunset.start).toEqual(maghrib);
  expect(Number(fromSunset.halfNight) * 2).toBe(Number(nightStart) + Number(fromSunset.end));
  expect(nightLength(fromSunset)).toBe(Number(fromSunset.end) - Number(maghrib));
});

test('adhans sound in order, each once, and only those that are wanted', () => {
  const to = new Date('2026-03-12T00:00Z');
  const events = adhanEvents(new Date('2026-03-10T00:00Z'), to, LONDON, EVERY_ADHAN);
  expect(events.map(({ key }) => key)).toEqual(
    ['2026-03-10', '2026-03-11'].flatMap((date) => FARD.map((prayer) => `${date}:${prayer}`)),
  );
  expect(events[0]).toEqual({
    key: '2026-03-10:fajr',
    prayer: 'fajr',
    start: day.fajr,
    end: day.sunrise,
    at: day.fajr,
    clamped: false,
  });
  const fajrOnly = { ...EVERY_ADHAN, enabled: perPrayer((prayer) => prayer === 'fajr') };
  expect(adhanEvents(day.fajr, day.fajr, LONDON, fajrOnly)).toHaveLength(1);
  expect(adhanEvents(later(day.fajr, 1), day.isha, LONDON, fajrOnly)).toEqual([]);
});

test('a delayed adhan leaves ten minutes to pray, even past midnight', () => {
  const delayed = { ...EVERY_ADHAN, delayMinutes: perPrayer(() => 1440) };
  const nextFajr = dayEvents('2026-03-11', LONDON).fajr;
  const [isha, ...others] = adhanEvents(new Date('2026-03-11T00:30Z'), nextFajr, LONDON, delayed);
  expect(isha).toMatchObject({ key: '2026-03-10:isha', at: later(nextFajr, -10), clamped: true });
  expect(others).toEqual([]);

  // Where maghrib's time is shorter than that, its adhan sounds at once.
  const short = {
    ...LONDON,
    adjustments: { ...LONDON.adjustments, maghrib: 30, isha: -25 },
    method: 'isna' as const,
  };
  const { maghrib } = dayEvents('2026-03-10', { ...short, location: { lat: 0, lng: 0 } });
  const events = adhanEvents(maghrib, maghrib, { ...short, location: { lat: 0, lng: 0 } }, delayed);
  expect(events).toMatchObject([{ prayer: 'maghrib', at: maghrib, clamped: true }]);
});

test('corrections that would put a day out of order take none of its adhans away', () => {
  const tromso: CalcSettings = { ...LONDON, location: { lat: 69.65, lng: 18.96, zone: 'Europe/Oslo' } };
  const adjustments = { ...perPrayer(() => 0), fajr: 30, isha: -30 };
  const [from, to] = ['2026-05-05T10:00Z', '2026-08-05T10:00Z'].map((time) => new Date(time));
  const events = adhanEvents(from, to, { ...tromso, adjustments }, EVERY_ADHAN);
  expect(events).toHaveLength(92 * FARD.length);
  for (const { prayer, start, end } of events) expect([prayer, end > start]).toEqual([prayer, true]);

  // The correction holds for as long as it fits.
  expect(dayEvents('2026-05-08', { ...tromso, adjustments }).isha).toEqual(
    later(dayEvents('2026-05-08', tromso).isha, -30),
  );
  expect(dayEvents('2026-06-21', { ...tromso, adjustments })).toEqual(dayEvents('2026-06-21', tromso));
});

test('the longest delay fits the shortest time of the year', () => {
  const delays = maxAdhanDelays(LONDON, '2026-01-01');
  const latest = { ...EVERY_ADHAN, delayMinutes: delays };
  const tooLate = { ...EVERY_ADHAN, delayMinutes: perPrayer((prayer) => delays[prayer] + 5) };
  const year = (adhan: typeof latest) =>
    adhanEvents(
      new Date('2026-01-02T00:00Z'),
      new Date(`${addDays('2026-01-02', 364)}T00:00Z`),
      LONDON,
      adhan,
    );
  expect(year(latest).filter(({ clamped }) => clamped)).toEqual([]);
  expect(new Set(year(tooLate).flatMap(({ prayer, clamped }) => (clamped ? [prayer] : [])))).toEqual(
    new Set(FARD),
  );
});
