import { expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { masjidOf } from '@/core/document/masjid';
import { fridayOf } from '@/core/document/masjid-times';
import { movePhoneTo } from '@/core/test-setup';
import { createI18n } from '@/core/text/i18n';
import { dayPages } from './day-pages';

movePhoneTo('Europe/London');
const i18n = createI18n('en-GB', undefined, { clock: '24' });
const at = (minutes: number) => ({ mode: 'at', minutes });
const london = { label: 'London', lat: 51.5, lng: -0.12, zone: 'Europe/London' };
const settings = (more: Partial<Settings> = {}): Settings => ({
  ...defaultSettings(),
  location: london,
  school: 'shafii',
  ...more,
});
const masjid = (changes: object[] = [], more: object = {}) => ({
  friday: fridayOf({ masjid: 'An-Noor', sessions: [{ khutbah: 780, prayer: 800 }] }),
  masjid: masjidOf({ iqamah: { dhuhr: at(780), isha: at(1230) }, changes, ...more }),
});
const pagesAt = (clock: string, of: Settings) => dayPages(new Date(`${clock}:00Z`), of, i18n);

/** The rows that are changed, as page and prayer. */
const changed = (clock: string, of: Settings) =>
  pagesAt(clock, of).pages.flatMap(({ offset, rows }) =>
    rows.filter((row) => row.changed).map(({ id }) => `${offset} ${id}`),
  );

test('without a masjid the week has times alone', () => {
  const view = pagesAt('2026-01-14T12:00', settings());
  expect(view.pages.map(({ label }) => label)).toEqual([
    ...['Today', 'Tomorrow', 'Friday', 'Saturday', 'Sunday', 'Monday', 'Tuesday'],
  ]);
  expect(view).toMatchObject({ iqamahHeading: '', railSwitch: null, notice: null, noIqamah: null });
  expect(view.masjid).toEqual({ name: '', clock: '', place: 'London', choose: 'Choose your masjid' });
  expect(view.pages.flatMap(({ rows }) => rows).every(({ iqamah }) => iqamah === '')).toBe(true);
});

test.each([
  ['2026-01-14T00:30', ['fajr next']],
  ['2026-01-14T09:00', ['fajr past', 'sunrise past', 'dhuhr next']],
  ['2026-01-14T19:30', ['fajr past', 'sunrise past', 'dhuhr past', 'asr past', 'maghrib past', 'isha on']],
])('at %s today’s rows stand as the day does, and no others', (clock, marks) => {
  const { pages } = pagesAt(clock, settings(masjid()));
  const marked = (page: (typeof pages)[number]) =>
    page.rows.filter(({ state }) => state).map(({ id, state }) => `${id} ${state}`);
  expect(pages.map(marked)).toEqual([marks, [], [], [], [], [], []]);
});

test('a change of the iqamah is told once and shown on its day', () => {
  const from = (date: string, prayer: string, rule: object) => ({ from: date, prayer, rule });
  const later = settings(masjid([from('2026-01-16', 'isha', at(1245))]));
  expect(changed('2026-01-14T19:30', later)).toEqual(['2 isha']);
  expect(pagesAt('2026-01-14T19:30', later).notice).toEqual({
    text: 'Isha iqamah moves to 20:45 from Fri',
    page: 2,
    prayer: 'isha',
  });
  expect(pagesAt('2026-01-15T12:00', later).notice?.text).toBe('Isha iqamah moves to 20:45 from tomorrow');
  expect(changed('2026-01-14T12:00', settings(masjid([from('2026-01-16', 'isha', at(1230))])))).toEqual([]);

  // A Friday has no dhuhr iqamah, so Saturday's is compared with Thursday's, or with the rule of a Friday that is today.
  const onFriday = settings(masjid([from('2026-01-16', 'dhuhr', at(795))]));
  expect(changed('2026-01-14T12:00', onFriday)).toEqual(['3 dhuhr']);
  expect(changed('2026-01-16T12:00', onFriday)).toEqual([]);
});

test('a prayer without an iqamah says why, and Friday has the first session', () => {
  const read = {
    source: { url: 'https://noor.example', vendor: '', name: 'An-Noor', fetchedAt: '2026-01-10T10:00:00Z' },
  };
  const cells = (of: Settings, clock = '2026-01-16T09:00') =>
    pagesAt(clock, of).pages[0].rows.flatMap((row) =>
      row.fard ? `${row.name} ${row.iqamah} ${row.iqamahNote}`.trim() : [],
    );
  expect(cells(settings(masjid())).slice(0, 2)).toEqual(['Fajr — No iqamah time set', 'Jumu’ah 13:20']);
  expect(cells(settings(masjid([], read)))[0]).toBe('Fajr — Not read from the masjid’s site');

  // In summer the khutbah may begin before dhuhr. A masjid that prays asr early is of no use to a Hanafi.
  const early = masjid([], { ...read, iqamah: { asr: at(17 * 60 + 45) } });
  expect(cells(settings({ ...early, school: 'hanafi' }), '2026-07-03T09:00').slice(1, 3)).toEqual([
    'Jumu’ah 13:20',
    'Asr — not used today',
  ]);
});

test('a masjid for today alone is on today’s page alone', () => {
  const masjidToday = {
    id: 'm2',
    name: 'Al-Huda',
    lat: 51.5,
    lng: -0.1,
    website: null,
    until: '2026-01-14',
    friday: null,
    masjid: masjidOf({ iqamah: { isha: at(1215) } }),
  };
  const { pages, masjid: line } = pagesAt('2026-01-14T12:00', settings({ ...masjid(), masjidToday }));
  const isha = pages.map(({ rows }) => rows.find(({ id }) => id === 'isha')?.iqamah);
  expect(isha).toEqual(['20:15', ...Array(6).fill('20:30')]);
  expect(line.name).toBe('Al-Huda');
  expect(changed('2026-01-14T12:00', settings({ ...masjid(), masjidToday }))).toEqual([]);
});

test('Ramadan adds iftar, taraweeh and the way to them', () => {
  const { adhan } = defaultSettings();
  const of = (maghrib: number) =>
    settings({
      adhan: { ...adhan, delayMinutes: { ...adhan.delayMinutes, maghrib } },
      ramadan: { taraweeh: 1200, quranGoal: false },
    });
  const rows = (clock: string, delay = 0) =>
    pagesAt(clock, of(delay)).pages[0].rows.map(({ id, time, sub }) => [id, time, sub].join(' ').trim());
  // 1 Ramadan 1447 is 2026-02-18.
  expect(rows('2026-02-17T12:00').slice(4)).toEqual([
    'maghrib 17:19',
    'isha 19:05',
    'taraweeh 20:00',
    'qiyam 01:17',
  ]);
  expect(rows('2026-02-18T12:00').slice(4, 6)).toEqual(['iftar 17:21 and adhan', 'maghrib 17:21']);
  expect(rows('2026-02-18T12:00', 5).slice(4, 6)).toEqual(['iftar 17:21', 'maghrib 17:26 Adhan']);
  const countdown = pagesAt('2026-02-18T16:51', of(0)).pages[0].rows.find(
    ({ state }) => state === 'on',
  )?.countdown;
  expect(countdown?.map(({ text }) => text).join('')).toBe('Iftar in 30 min');
});

test('taraweeh shows only where the user’s own masjid is in force', () => {
  const home = { lat: 51.5, lng: -0.12 };
  const of = (more: Partial<Settings> = {}) =>
    settings({
      ...masjid([], { place: { id: 'm1', name: 'An-Noor', ...home }, zone: 'Europe/London' }),
      ramadan: { taraweeh: 1200, quranGoal: false },
      ...more,
    });
  const pagesWith = (of: Settings) =>
    pagesAt('2026-02-20T12:00', of).pages.flatMap(({ offset, rows }) =>
      rows.some(({ id }) => id === 'taraweeh') ? offset : [],
    );
  const masjidToday = {
    id: 'm2',
    name: 'Al-Huda',
    ...home,
    website: null,
    until: '2026-02-20',
    friday: null,
  };
  const istanbul = { label: 'Istanbul', lat: 41, lng: 29, zone: 'Europe/Istanbul' };
  expect(pagesWith(of())).toEqual([0, 1, 2, 3, 4, 5, 6]);
  expect(pagesWith(of({ masjidToday: { ...masjidToday, masjid: masjidOf({}) } }))).toEqual([
    1, 2, 3, 4, 5, 6,
  ]);
  expect(pagesWith(of({ followLocation: true, location: istanbul }))).toEqual([]);
});

test('a day that can’t be calculated says so, and the others stay', () => {
  // So near to the pole the sun rises and sets on a few days of some years only.
  const location = { label: 'Ice camp', lat: 89, lng: 10.75, zone: 'Europe/Oslo' };
  const of = settings({ ...masjid(), location });
  const { pages } = pagesAt('2028-09-15T12:00', of);
  const fails = pages.map(({ error }) => error !== '');
  expect(fails).toEqual([false, false, false, false, true, true, true]);
  expect(pages[3].rows.at(-1)?.id).toBe('isha');
  expect(pagesAt('2028-10-20T12:00', of)).toMatchObject({ noIqamah: null, masjid: { name: 'An-Noor' } });
});
