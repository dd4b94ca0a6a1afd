import { expect, test } from 'vitest';
import type { Settings } from '@/core/document/document';
import { masjidOf } from '@/core/document/masjid';
import { fridayOf } from '@/core/document/masjid-times';
import { movePhoneTo } from '@/core/test-setup';
import { createI18n } from '@/core/text/i18n';
import { jumuahView } from './jumuah-view';
import { ramadanView } from './ramadan-view';
import { at, contextAt, from, inChicago } from './sample';
import { seasonal } from './season';
import { seasonPage } from './season-page';
import { eidTvDirections, seasonCardView } from './season-view';

movePhoneTo('America/Chicago');

// Ramadan 1447 is from 2026-02-18 to 2026-03-19.

const i18n = createI18n('en-US');
const card = (now: Date, settings = inChicago()) => {
  const context = contextAt(now, settings);
  const state = seasonal(context, settings);
  if (state.which !== 'season') throw new Error(`no season but ${state.which}`);
  return seasonCardView(context, settings, i18n, state);
};
const clock = (date: string, event: Parameters<typeof from>[1]) => i18n.time(from(date, event));

test.each([
  ['a khutbah alone is the prayer too', [{ khutbah: 780 }], ['Khutbah 1:00 PM', 'Prayer 1:00 PM']],
  [
    'of several khutbahs each has its name',
    [{ khutbah: 780 }, { khutbah: 840, label: 'Late' }],
    ['1st Jumu’ah · Khutbah 1:00 PM', 'Late · Khutbah 2:00 PM'],
  ],
  ['without sessions it is at dhuhr', [], [`Dhuhr ${clock('2026-07-03', 'dhuhr')}`]],
])('Friday: %s', (_, sessions, rows) => {
  const settings = inChicago({ friday: fridayOf({ sessions }) });
  const view = jumuahView(contextAt(at('2026-07-03', 12)), settings, i18n);
  expect(view.masjid.rows.map(({ label, time }) => `${label} ${time}`)).toEqual(rows);
  expect(view.salawat.reference).toBe('Surah Al-Ahzaab 33:56');
});

test('on other days the page shows the coming Friday', () => {
  const page = (date: string) => seasonPage(contextAt(at(date, 12)), inChicago(), i18n);
  expect(page('2026-07-07')).toMatchObject({
    kind: 'jumuah',
    view: {
      title: 'Jumu’ah in 3 days',
      subtitle: 'Friday, July 10 · 25 Muharram 1448 AH',
      kahf: { body: 'Read Surah Al-Kahf on Friday.' },
      masjid: { rows: [{ label: 'Dhuhr', time: clock('2026-07-10', 'dhuhr') }] },
    },
  });
  expect(page('2026-07-10')).toMatchObject({ view: { title: 'Jumu’ah Mubarak' } });
});

test('a day of Ramadan counts to its iftar, and its nights to fajr', () => {
  const settings = inChicago({ ramadan: { ...inChicago().ramadan, quranGoal: true, taraweeh: 1290 } });
  const seen = (now: Date) => {
    const { day, hero, tiles, goal, nights } = ramadanView(contextAt(now), settings, i18n);
    const line = hero?.line.map(({ text }) => text).join('') ?? null;
    return [day, line, tiles.map(({ icon }) => icon).join(' '), goal, nights.slice(0, 20)];
  };
  const juz = (n: number) => `Qur’an goal · Juz ${n} of 30`;
  expect([
    seen(from('2026-02-17', 'maghrib', 1)),
    seen(from('2026-02-22', 'fajr', -5)),
    seen(from('2026-02-22', 'maghrib', -90)),
    seen(from('2026-03-09', 'maghrib', 1)),
    seen(at('2026-03-10', 21, 30)),
    seen(from('2026-03-19', 'maghrib', -30)),
    seen(from('2026-03-19', 'maghrib', 1)),
  ]).toEqual([
    ['The first night of Ramadan', expect.stringMatching(/^Suhoor ends in/), 'isha taraweeh', '', ''],
    ['Day 5 of Ramadan', 'Suhoor ends in 5 min', '', juz(5), ''],
    ['Day 5 of Ramadan', 'Iftar in 1h 30m', 'fajr isha taraweeh', juz(5), ''],
    ['Day 20 of Ramadan', expect.anything(), 'isha taraweeh', juz(20), 'Night 21 · an odd ni'],
    ['Day 21 of Ramadan', expect.anything(), '', juz(21), 'Night 22 · one of th'],
    ['Day 30 of Ramadan', 'Iftar in 30 min', 'isha', juz(30), ''],
    ['Day 30 of Ramadan', null, 'isha', juz(30), ''],
  ]);
  const afterMidnight = { ...settings, ramadan: { quranGoal: false, taraweeh: 15 } };
  const { tiles } = ramadanView(contextAt(at('2026-03-10', 21, 30)), afterMidnight, i18n);
  expect(tiles.map(({ time }) => time)).toEqual(['12:15 AM']);
});

test('Eid has the prayers of the masjid, and the way to where they are held', () => {
  const venue = { name: 'Park', address: '', lat: 51.5, lng: -0.12, outdoor: null };
  const eid = { sessions: [{ prayer: 450 }, { prayer: 510, venue }], going: 1 };
  const settings = inChicago({ masjid: masjidOf({ eidPrayer: 510, eid }) });
  const view = card(at('2026-03-20', 7), settings);
  expect(view).toMatchObject({
    title: 'Eid Mubarak',
    subtitle: 'Eid al-Fitr · 1 Shawwal 1447 AH',
    notes: [{ source: 'Bukhari 953' }, { source: 'Bukhari 1503' }],
    eid: { place: 'At Park · not at the masjid', directions: expect.stringMatching(/=51\.5,-0\.12$/) },
  });
  expect(view.panel.rows).toEqual([
    { label: '1st Eid prayer', time: '7:30 AM', going: false },
    { label: '2nd Eid prayer', time: '8:30 AM', going: true },
    { label: 'Dhuhr', time: clock('2026-03-20', 'dhuhr') },
  ]);

  const eve = card(from('2026-03-19', 'maghrib', 5), settings);
  expect(eve).toMatchObject({ title: 'Eid al-Fitr tomorrow', subtitle: 'Friday · 1 Shawwal 1447 AH' });
  expect(eve.panel.rows).toEqual(view.panel.rows.slice(0, 2));

  const unknown = card(at('2026-03-20', 7));
  expect([unknown.panel.rows.length, unknown.eid]).toEqual([1, undefined]);
  const nowhere = { ...venue, notes: '', lat: 10, lng: -0.00001 };
  expect(eidTvDirections(nowhere)).toMatch(/=10,0$/);
});

test('the days before Eid al-Adha announce it', () => {
  expect(card(at('2026-05-20', 12)).panel.rows).toEqual([
    { label: 'Day of Arafah', time: 'Tue, May 26' },
    { label: 'Eid al-Adha', time: 'Wed, May 27' },
  ]);
  const settings: Partial<Settings> = { masjid: masjidOf({ eidPrayer: 480 }) };
  expect(card(at('2026-05-26', 12), inChicago(settings)).panel.rows.slice(1)).toEqual([
    { label: 'Eid al-Adha', time: 'Tomorrow' },
    { label: 'Eid prayer', time: '8:00 AM' },
  ]);
});

test('a fast is announced on the evening before, and until its fajr', () => {
  const evening = card(from('2026-07-05', 'maghrib', 30));
  const night = card(from('2026-07-06', 'fajr', -30));
  expect([evening.title, night.title]).toEqual(['Fasting Tomorrow', 'Fasting Today']);
  expect(evening.notes[0]).toMatchObject({ title: 'Monday', source: 'Tirmidhi 747' });
  expect(evening.panel.rows).toEqual(night.panel.rows);
  expect(evening.panel.rows.map(({ time }) => time)).toEqual([
    clock('2026-07-06', 'fajr'),
    clock('2026-07-06', 'maghrib'),
  ]);
});

test('the white days of Dhu al-Hijjah begin after its feast', () => {
  const whiteDays = (date: string) => card(from(date, 'maghrib', 30)).notes[0].label;
  expect(whiteDays('2026-05-30')).toBe('14 · 15 OF THE MONTH');
  expect(whiteDays('2026-06-28')).toBe('13 · 14 · 15 OF THE MONTH');
});
