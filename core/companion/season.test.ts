import { expect, test } from 'vitest';
import type { Settings } from '@/core/document/document';
import { masjidOf } from '@/core/document/masjid';
import { fridayOf } from '@/core/document/masjid-times';
import { at, contextAt, from, inChicago } from './sample';
import { eidOn, eidPrayerOn, eidSessionsOn, seasonal } from './season';

const friday = fridayOf({
  sessions: [
    { khutbah: 780, prayer: 800 },
    { khutbah: 840, label: 'Late' },
  ],
});
const stateAt = (now: Date, settings: Settings = inChicago({ friday })) => seasonal(contextAt(now), settings);
const eid = (announced: object | null, sessions = [{ prayer: 480 }, { prayer: 540 }]) =>
  inChicago({ masjid: masjidOf({ eidPrayer: sessions[0]?.prayer ?? null, eid: { sessions, announced } }) });

// The calendar has Eid al-Fitr 1447 on 2026-03-20.
test.each([
  ['no announcement', null, '2026-03-20', false],
  ['a day later', { occasion: 'fitr', year: 1447, day: '2026-03-21' }, '2026-03-21', true],
  ['five days away', { occasion: 'fitr', year: 1447, day: '2026-03-25' }, '2026-03-20', false],
  ['without a day', { occasion: 'fitr', year: 1447 }, '2026-03-20', false],
  ['of last year', { occasion: 'fitr', year: 1446, day: '2025-03-31' }, '2026-03-20', false],
])('announced %s, Eid is on one day only', (_, announced, day, confirmed) => {
  const settings = eid(announced);
  const dates = ['2026-03-19', '2026-03-20', '2026-03-21', '2026-03-25'];
  const eids = dates.filter((date) => eidOn(at(date, 9), settings));
  expect(eids).toEqual([day]);
  expect(eidOn(at(day, 9), settings)).toEqual({ season: 'eidFitr', occasion: 'fitr', year: 1447, confirmed });
});

test('the masjid’s Eid sessions are those of the Eid it announced', () => {
  const now = at('2026-03-20', 7);
  expect(eidPrayerOn(now, eid(null))).toBe(480);
  const lastYear = eid({ occasion: 'fitr', year: 1446, day: null });
  expect(eidSessionsOn({ occasion: 'fitr', year: 1447 }, lastYear, now)).toEqual({
    sessions: [],
    going: null,
  });
  expect(eidPrayerOn(at('2026-03-22', 7), eid(null))).toBeNull();
});

test.each([
  ['an Eid on a Friday is an Eid', at('2026-03-20', 12), 'eidFitr', false],
  ['two hours before the first khutbah', at('2026-07-03', 11), 'jumuah', true],
  ['a little earlier', at('2026-07-03', 10, 59), 'jumuah', false],
  ['before the last session is over', at('2026-02-20', 14, 29), 'jumuah', false],
  ['then Ramadan again', at('2026-02-20', 14, 30), 'ramadan', false],
  ['an hour before iftar', from('2026-02-19', 'maghrib', -60), 'ramadan', true],
  ['at iftar', from('2026-02-19', 'maghrib'), 'ramadan', false],
  ['on the eve, before maghrib', from('2026-02-17', 'maghrib', -1), null, false],
  ['on the eve, from maghrib on', from('2026-02-17', 'maghrib'), 'ramadan', false],
  ['Arafah on a Friday, during the sessions', at('2030-04-12', 14), 'jumuah', false],
  ['and after them', at('2030-04-12', 14, 30), 'arafah', false],
  ['the ten days', at('2026-05-20', 12), 'dhulHijjah', false],
  ['the night after Eid al-Adha', from('2026-05-27', 'maghrib', 60), null, false],
  ['a day like any other', at('2026-07-07', 12), null, false],
])('%s', (_, now, card, hold) => {
  const state = stateAt(now);
  expect([state.which === 'season' ? state.season : state.which, state.hold]).toEqual([card, hold]);
});

test('the Eid prayer holds its card for two hours', () => {
  const held = [at('2026-03-20', 5, 59), at('2026-03-20', 6), at('2026-03-20', 8)].map(
    (now) => stateAt(now, eid(null)).hold,
  );
  expect(held).toEqual([false, true, false]);
});

test('a recommended fast shows from the evening before to its fajr', () => {
  const sunday = from('2026-07-05', 'maghrib', 30);
  const fast = stateAt(sunday);
  expect(fast).toMatchObject({ season: 'fasting', fast: { reason: 'monday' } });
  expect(stateAt(from('2026-07-06', 'fajr', -1))).toEqual(fast);
  expect(stateAt(from('2026-07-06', 'fajr')).which).toBeNull();
  expect(stateAt(sunday, inChicago({ fastingReminders: 'special' })).which).toBeNull();
});
