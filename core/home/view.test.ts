import { beforeEach, expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { masjidOf } from '@/core/document/masjid';
import { fridayOf } from '@/core/document/masjid-times';
import { toCalcSettings } from '@/core/document/updaters';
import { homeNowRules } from '@/core/other-devices/now-rules';
import { addDays, type CivilDate, zoneInstant } from '@/core/prayer/civil-date';
import { computePrayerContext } from '@/core/prayer/context';
import { dayEvents, tryCalculate } from '@/core/prayer/day';
import { perPrayer } from '@/core/prayer/terms';
import { keyframeNow } from '@/core/stage/scenes';
import { movePhoneTo } from '@/core/test-setup';
import { createI18n } from '@/core/text/i18n';
import { type HomeView, homeView } from './view';

const MINUTE = 60_000;
const i18n = createI18n('en-GB', undefined, { clock: '24' });
beforeEach(() => movePhoneTo('Europe/London'));

const after = (minutes: number) => ({ mode: 'after', minutes });
const settings = (more: Partial<Settings> = {}): Settings => ({
  ...defaultSettings(),
  location: { label: 'London', lat: 51.5, lng: -0.12, zone: 'Europe/London' },
  school: 'shafii',
  ...more,
});
const delayed = (delays: object) => ({
  ...defaultSettings().adhan,
  delayMinutes: { ...perPrayer(() => 0), ...delays },
});

const alone = settings({ adhan: delayed({ dhuhr: 10 }) });
const withMasjid = settings({
  masjid: masjidOf({
    iqamah: { fajr: after(20), asr: after(20), maghrib: after(10), isha: { mode: 'at', minutes: 1200 } },
  }),
  friday: fridayOf({
    masjid: 'An-Noor',
    sessions: [
      { khutbah: 750, prayer: 780 },
      { khutbah: 810, prayer: 840 },
    ],
  }),
  adhan: delayed({ maghrib: 3 }),
});

function viewAt(at: Date, of: Settings): HomeView {
  return homeView(computePrayerContext(at, toCalcSettings(of)), of, i18n);
}

const textOf = (parts: { text: string }[]) => parts.map(({ text }) => text).join('');

function minutesIn(line: { text: string }[]): number {
  const [, hours = 0, minutes] = /in (?:(\d+)h )?(\d+)/.exec(textOf(line)) ?? [];
  return Number(hours) * 60 + Number(minutes);
}

const sunriseAfter = (at: Date, of: Settings) => computePrayerContext(at, toCalcSettings(of)).today.sunrise;

/** All that the home says, in one line. */
function told({ hero, rail }: HomeView): string {
  const { label, name, begins, iqamah, extra, steps = [] } = hero;
  const marks = { done: '✓', cur: '→', '': '' };
  return [
    `${label} ${name} ${begins.time}`,
    iqamah && `${iqamah.label} ${iqamah.time}`,
    textOf(hero.line),
    extra,
    steps.map((step) => `${marks[step.state]}${step.label} ${step.time}`).join(', '),
    rail.slots.map(({ state }) => state || '-').join(' '),
  ]
    .filter(Boolean)
    .join(' | ');
}

const oslo = settings({
  location: { label: 'Oslo', lat: 59.91, lng: 10.75, zone: 'Europe/Oslo' },
  masjid: masjidOf({ iqamah: { isha: after(45) } }),
});

test.each([
  // An ordinary day, from last night's isha to tonight's.
  ['2026-01-14T00:30', withMasjid, 'Now Isha 18:12 | Iqamah 20:00 | Fajr begins in 5h 30m | next - - - -'],
  [
    '2026-01-14T06:05',
    withMasjid,
    'Now Fajr 06:00 | Iqamah 06:20 | Iqamah in 15 min | then Dhuhr 12:11 | on next - - -',
  ],
  ['2026-01-14T07:50', withMasjid, 'Now Fajr 06:00 | Iqamah 06:20 | Sunrise in 10 min | on next - - -'],
  ['2026-01-14T08:00', withMasjid, 'Next Dhuhr 12:11 | Begins in 4h 11m | past next - - -'],
  ['2026-01-14T12:15', alone, 'Now Dhuhr 12:11 | Asr begins in 1h 46m | Adhan at 12:21 | past on next - -'],
  [
    '2026-01-14T14:20',
    withMasjid,
    'Now Asr 14:01 | Iqamah 14:21 | Iqamah in 1 min | then Maghrib 16:19 | past past on next -',
  ],
  [
    '2026-01-14T14:21',
    withMasjid,
    'Now Asr 14:01 | Iqamah 14:21 | Maghrib begins in 1h 58m | past past on next -',
  ],
  // The red twilight is gone at 17:40, yet people are still at maghrib.
  ['2026-01-14T17:50', alone, 'Now Maghrib 16:19 | Isha begins in 23 min | past past past on next'],
  [
    '2026-01-14T23:59',
    withMasjid,
    'Now Isha 18:13 | Iqamah 20:00 | Fajr begins in 6h 00m | past past past past on',
  ],

  // A Friday with two sessions.
  [
    '2026-01-16T11:00',
    withMasjid,
    'Next Dhuhr 12:11 | Jumu’ah 13:00 | Begins in 1h 11m | 1st Jumu’ah · Khutbah 12:30 · Jumu’ah 13:00 | past next - - -',
  ],
  [
    '2026-01-16T13:40',
    withMasjid,
    'Now Dhuhr 12:11 | Jumu’ah 13:00 | Asr begins in 24 min | 2nd Jumu’ah · Jumu’ah 14:00 | past on next - -',
  ],
  [
    '2026-01-16T14:00',
    withMasjid,
    'Now Dhuhr 12:11 | Jumu’ah 13:00 | Asr begins in 4 min | past on next - -',
  ],

  // Ramadan, from the night before its first day to the night after its last.
  [
    '2026-02-17T20:00',
    withMasjid,
    'Next Fajr 05:17 | Iqamah 05:37 | Suhoor ends in 9h 17m | Suhoor ends · Adhan 05:17, Iqamah 05:37 | past past past past on',
  ],
  [
    '2026-02-18T05:17',
    withMasjid,
    'Now Fajr 05:17 | Iqamah 05:37 | Iqamah in 20 min | ✓Suhoor ends · Adhan 05:17, →Iqamah 05:37 | on next - - -',
  ],
  ['2026-02-18T15:20', alone, 'Now Asr 14:51 | Maghrib begins in 2h 01m | past past on next -'],
  [
    '2026-02-18T15:21',
    alone,
    'Next Maghrib 17:21 | Iftar in 2h 00m | Iftar · Adhan 17:21 | past past on next -',
  ],
  [
    '2026-02-18T17:21',
    withMasjid,
    'Now Maghrib 17:21 | Iqamah 17:31 | Adhan in 3 min | ✓Iftar 17:21, →Adhan 17:24, Iqamah 17:31 | past past past on next',
  ],
  [
    '2026-02-18T17:31',
    withMasjid,
    'Now Maghrib 17:21 | Iqamah 17:31 | Isha begins in 1h 35m | past past past on next',
  ],
  [
    '2026-03-19T21:00',
    withMasjid,
    'Now Isha 19:53 | Iqamah 20:00 | Fajr begins in 7h 10m | past past past past on',
  ],

  // For a phone in London it is 23:05. In Oslo it is past midnight, and isha's iqamah still to come by the masjid's clock.
  [
    '2026-06-20T22:05',
    oslo,
    'Now Isha 22:28 | Iqamah · Oslo 00:13 | Iqamah in 8 min | then Fajr 01:21 | next - - - -',
  ],
])('at %s UTC the home says what holds', (clock, of, words) => {
  expect(told(viewAt(new Date(`${clock}:00Z`), of))).toBe(words);
});

test('the home holds on to a prayer whose shown time is over', () => {
  const at = (clock: string) =>
    homeNowRules(computePrayerContext(new Date(`2026-01-14T${clock}:00Z`), toCalcSettings(alone)), alone);
  expect(at('17:00')).toEqual({ display: 'maghrib', home: 'maghrib' });
  expect(at('17:50')).toEqual({ display: null, home: 'maghrib' });
});

const lateAdhan = settings({ ...withMasjid, adhan: delayed({ maghrib: 15, fajr: 30 }) });
const tromso = settings({
  ...withMasjid,
  location: { label: 'Tromsø', lat: 69.65, lng: 18.96, zone: 'Europe/Oslo' },
});

/** The light of the picture behind the words. From midnight to fajr it is the night's, also where the sun is up. */
const LIGHT = {
  fajr: ['fajr'],
  none: ['sunrise', 'day'],
  dhuhr: ['dhuhr'],
  asr: ['asr', 'qiyam'],
  maghrib: ['maghrib', 'qiyam'],
  isha: ['isha', 'qiyam'],
};

test.each([
  ['an ordinary day', alone, '2026-01-14'],
  ['a Friday', withMasjid, '2026-01-16'],
  ['the eve of Ramadan', withMasjid, '2026-02-17'],
  ['a day of Ramadan', withMasjid, '2026-02-18'],
  ['an adhan after the iqamah', lateAdhan, '2026-02-19'],
  ['the last day of Ramadan', alone, '2026-03-19'],
  ['white nights', oslo, '2026-06-20'],
  ['no sunset', tromso, '2026-06-20'],
  ['no sunrise', tromso, '2026-12-20'],
])('minute by minute, words, countdown, rail and picture agree: %s', (_name, of, date: CivilDate) => {
  const zone = of.location.zone ?? '';
  movePhoneTo(zone);
  const start = zoneInstant(date, 0, zone);
  const end = zoneInstant(addDays(date, 1), 0, zone);
  const wrong: string[] = [];
  let awaited = 0;
  for (let at = start; at < end; at = new Date(Number(at) + MINUTE)) {
    const view = viewAt(at, of);
    const { day, hero, rail } = view;
    const lit = rail.slots.filter(({ gem }) => gem === 'on').map(({ prayer }) => prayer);
    const target = new Date(Number(at) + minutesIn(hero.line) * MINUTE);
    const shown = [
      ...[hero.begins, hero.iqamah, ...(hero.steps ?? [])].map((row) => row?.time),
      ...[day.nextAt, ...(day.cur === 'fajr' ? [sunriseAfter(at, of)] : [])].map(i18n.time),
    ];
    const begun = rail.slots.filter(({ state }) => state === 'on' || state === 'past').length;
    const holds = {
      'the picture has the light of the hour': LIGHT[day.cur ?? 'none'].includes(keyframeNow(at, of)),
      'the bead is past what has begun, and no further':
        Math.floor(rail.progress * 4 + 1) === Math.max(1, begun),
      'the rail lights the prayer at hand alone': lit.join() === (day.cur ?? ''),
      'the hero is about the prayer at hand or the next': hero.prayer === (hero.now ? day.cur : day.next),
      'the countdown leads to a time that is shown': shown.includes(i18n.time(target)),
      'the countdown never turns back': Number(target) >= awaited,
      'the iqamah counted down to is the one shown':
        !textOf(hero.line).startsWith('Iqamah') || hero.iqamah?.time === i18n.time(target),
    };
    awaited = Number(target);
    for (const [rule, held] of Object.entries(holds)) if (!held) wrong.push(`${rule}: ${told(view)}`);
  }
  expect(wrong).toEqual([]);
});

test('where the days that can be calculated end, the last evening still has its home', () => {
  // So near to the pole the sun rises and sets on a few days of some years only.
  const iceCamp = { label: 'Ice camp', lat: 89, lng: 10.75, zone: 'Europe/Oslo' };
  const of = settings({ ...lateAdhan, location: iceCamp });
  const dateFails = (date: CivilDate) => tryCalculate(() => dayEvents(date, toCalcSettings(of))) === null;
  const first = Array.from({ length: 30 }, (_, days) => addDays('2028-09-10', days)).find(dateFails) ?? '';
  const evening = viewAt(zoneInstant(addDays(first, -2), 23 * 60 + 50, 'Europe/Oslo'), of);
  expect(evening.hero).toMatchObject({ name: 'Isha', now: true });
});
