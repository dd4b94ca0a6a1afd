import { expect, test } from 'vitest';
import { masjidOf } from '@/core/document/masjid';
import { defaultPersonRecords, type FastRecords, type PersonRecords } from '@/core/document/records';
import { addDays } from '@/core/prayer/civil-date';
import { afterIftarDay } from './after-iftar';
import { eidCardYear, withEidSeen } from './eid-greeting';
import { fastCountYear, fastQuestion, withFastCount } from './fast-count';
import {
  daysOffSpan,
  fastDayState,
  keptDays,
  withDaysOff,
  withDaysOffMaintained,
  withEndedDaysOffClosed,
  withFastedOn,
  withFastingAgain,
  withFastingToday,
  withJustToday,
  withKeptForLater,
  withMadeUp,
  withoutMadeUp,
} from './fast-records';
import { fastsToMakeUp, goodDayToMakeUp, keptRings } from './make-up';
import { at, from, inChicago } from './sample';
import { fastedTodayIs, shawwalCount, shawwalQuestion, withoutShawwalFast, withShawwalFast } from './shawwal';

// Ramadan 1446: 2025-03-01 to 2025-03-29, 29 days. Ramadan 1447: 2026-02-18 to 2026-03-19, 30 days.
const first = '2025-03-01';
const ramadan = (day: number) => addDays(first, day - 1);
const records = (fasts: Partial<FastRecords> = {}): PersonRecords => {
  const person = defaultPersonRecords();
  return { ...person, fasts: { ...person.fasts, ...fasts } };
};
const counting = (askedYear: number) => inChicago({ fasting: { optIn: true, askedYear } });
const from25th = withDaysOff(records(), ramadan(25), 0);

test('whether to count fasts is asked from the eve’s iftar to that of the last day', () => {
  const ask = (now: Date, settings = inChicago()) => fastQuestion(now, settings);
  const eve = addDays(first, -1);
  expect(ask(from(eve, 'maghrib', -1))).toBeNull();
  expect(ask(from(eve, 'maghrib'))).toEqual({ year: 1446, eve: true });
  expect(ask(at(ramadan(10), 23))).toEqual({ year: 1446, eve: false });
  expect(ask(from(ramadan(29), 'maghrib', -1))).toEqual({ year: 1446, eve: false });
  expect(ask(from(ramadan(29), 'maghrib'))).toBeNull();
  expect(ask(at(first, 12), counting(1446))).toBeNull();
  expect(ask(at(first, 12), counting(1445))).toEqual({ year: 1446, eve: false });
});

test('the choice to count is about this Ramadan, the last one if it was answered, or the next', () => {
  const june = at('2025-06-20', 12);
  expect(fastCountYear(june, counting(1446))).toBe(1446);
  expect(fastCountYear(june, inChicago())).toBe(1447);
  expect(fastCountYear(at('2025-08-01', 12), counting(1446))).toBe(1446); // in 1447
  const chosen = withFastCount(inChicago(), true, june);
  expect(chosen.fasting).toEqual({ optIn: true, askedYear: 1447 });
  expect(withFastCount(chosen, true, june)).toBe(chosen);
  const stopped = withFastCount(counting(1446), false, june);
  expect(withFastCount(stopped, true, june)).toEqual(counting(1446)); // a wrong press can be taken back
});

test('days off run to the end of their Ramadan', () => {
  expect(daysOffSpan(from25th, 0)).toEqual({ from: ramadan(25), to: ramadan(29) });
  expect(fastDayState(from25th, ramadan(27), 0)).toBe('daysOff');
  expect([25, 27, 29, 31].map((day) => keptDays(from25th, ramadan(day), 0).length)).toEqual([1, 3, 5, 5]);
  expect(withDaysOff(from25th, ramadan(27), 0)).toBe(from25th);
  expect(withDaysOff(records(), '2025-04-02', 0).fasts.daysOffSince).toBeNull();

  const nextYear = withDaysOff(from25th, '2026-02-20', 0).fasts;
  expect(nextYear.daysOffSince).toBe('2026-02-20');
  expect(nextYear.keptForLater).toEqual([25, 26, 27, 28, 29].map(ramadan));

  const lastDay = withDaysOff(records(), ramadan(29), 0);
  const whileMoved = withEndedDaysOffClosed(lastDay, ramadan(28), 1); // as if the 29th were the Eid
  expect(whileMoved).toBe(lastDay);
});

test.each([
  ['began a day later', 2, 2],
  ['ended a day later', 30, 1],
])('of a Ramadan that %s than in the calendar, all days off are kept', (_, movedOn, firstKept) => {
  let person = withDaysOff(records(), first, 0);
  for (let day = 1; day <= 40; day += 1) {
    person = withDaysOffMaintained(person, ramadan(day - 3), day < movedOn ? 0 : -1);
  }
  const { keptForLater, daysOffSince } = person.fasts;
  expect([keptForLater.length, keptForLater[0], keptForLater.at(-1), daysOffSince]).toEqual([
    31 - firstKept,
    ramadan(firstKept),
    ramadan(30),
    null,
  ]);
});

test.each([
  ['fasting again on the first day', withFastingAgain, 25, []],
  ['fasting again on the fourth day', withFastingAgain, 28, [25, 26, 27]],
  ['fasting today after all', withFastingToday, 27, [25, 26]],
  ['only the first day', withJustToday, 25, [25]],
])('%s ends a stretch, however late that is told', (_, change, day, kept) => {
  const someDaysLater = withDaysOffMaintained(from25th, ramadan(29), 0);
  for (const person of [from25th, someDaysLater]) {
    expect(change(person, ramadan(day), 0).fasts).toMatchObject({
      daysOffSince: null,
      keptForLater: kept.map(ramadan),
    });
  }
});

test('single days come and go without touching the rest', () => {
  const person = records({ keptForLater: [ramadan(3), ramadan(9)] });
  expect(withJustToday(person, ramadan(5), 0).fasts.keptForLater).toEqual([3, 5, 9].map(ramadan));
  expect(withFastingToday(person, ramadan(3), 0).fasts.keptForLater).toEqual([ramadan(9)]);
  expect(withFastingToday(person, ramadan(4), 0)).toBe(person);
  expect(withJustToday(person, ramadan(3), 0)).toBe(person);
  expect(withKeptForLater(person, ramadan(3))).toBe(person);
});

test('made-up fasts count down, and the last one shows as done for its day', () => {
  const settings = inChicago();
  const person = records({ keptForLater: [ramadan(3), ramadan(9)], madeUp: ['2025-05-01'] });
  const today = '2026-02-03'; // in Shaban
  expect(fastsToMakeUp(at(today, 12), settings, person)).toEqual({
    kept: 2,
    madeUp: 1,
    left: 1,
    madeUpToday: false,
    years: [1446],
    daysToRamadan: 15,
    shaban: true,
  });
  const done = withMadeUp(person, today);
  expect(fastsToMakeUp(at(today, 12), settings, done)).toMatchObject({ left: 0, madeUpToday: true });
  expect(withoutMadeUp(done, today)).toEqual(person);
  expect(fastsToMakeUp(at(addDays(today, 1), 12), settings, done)).toBeNull();
  expect(fastsToMakeUp(at(ramadan(20), 12), settings, person)).toBeNull();
  expect([...keptRings([ramadan(3), ramadan(4)], today, settings, person)]).toEqual([ramadan(3)]);
});

test('a day taken back after it was made up pays for no day of the next Ramadan', () => {
  const both = records({ keptForLater: [ramadan(3), ramadan(9)], madeUp: ['2025-05-01', '2025-05-05'] });
  const corrected = withFastedOn(both, ramadan(9));
  expect(fastsToMakeUp(at('2025-06-01', 12), inChicago(), corrected)).toBeNull();
  const nextYear = withKeptForLater(corrected, '2026-02-20');
  expect(fastsToMakeUp(at('2026-04-01', 12), inChicago(), nextYear)).toMatchObject({ kept: 2, left: 1 });
});

test.each([
  ['2025-03-10', false], // a Monday in Ramadan
  ['2025-06-07', false], // the day after Eid
  ['2025-06-09', false], // a Monday, 13 Dhu al-Hijjah
  ['2025-06-16', true], // a Monday
  ['2025-06-18', false], // a Wednesday
  ['2026-02-01', true], // 13 Shaban
])('%s is a good day to make up a fast: %s', (date, good) => {
  const person = records({ keptForLater: [ramadan(1)] });
  expect(goodDayToMakeUp(date, inChicago(), person)).toBe(good);
  expect(goodDayToMakeUp(date, inChicago(), withMadeUp(person, '2025-04-10'))).toBe(false);
});

test('only users who count their fasts and are fasting are asked after iftar', () => {
  expect(afterIftarDay(ramadan(5), counting(1446), records())).toBe(5);
  expect(afterIftarDay(ramadan(5), counting(1445), records())).toBeNull();
  expect(afterIftarDay(ramadan(26), counting(1446), from25th)).toBeNull();
});

test('the Eid greeting shows on the day itself, once', () => {
  const eid = at('2025-03-30', 10);
  expect(eidCardYear(eid, counting(1446), records())).toBe(1446);
  expect(eidCardYear(eid, inChicago(), records())).toBeNull();
  expect(eidCardYear(at('2025-03-31', 10), counting(1446), records())).toBeNull();
  expect(eidCardYear(eid, counting(1446), withEidSeen(records(), 1446))).toBeNull();

  const announced = { occasion: 'fitr', year: 1446, day: '2025-03-31' };
  const later = {
    ...counting(1446),
    masjid: masjidOf({ eidPrayer: 480, eid: { sessions: [{ prayer: 480 }], announced } }),
  };
  expect(eidCardYear(eid, later, records())).toBeNull();
  expect(eidCardYear(at('2025-03-31', 10), later, records())).toBe(1446);
});

test.each([
  ['2025-03-30', false], // Eid
  ['2025-03-31', true],
  ['2025-04-23', true], // day 25 of 30
  ['2025-04-24', false],
  ['2026-04-12', true], // day 24 of 29
  ['2026-04-13', false],
])('on %s six days of Shawwal can still be fasted: %s', (date, due) => {
  expect(shawwalQuestion(at(date, 12), inChicago()) !== null).toBe(due);
});

test('six fasts of Shawwal are counted, beside those of Ramadan still to make up', () => {
  const settings = inChicago({ shawwal: { optIn: true, askedYear: 1446 } });
  const day = (n: number) => addDays('2025-03-30', n - 1);
  const owing = { ...records({ keptForLater: [ramadan(1)] }), shawwal: { year: 1445, days: ['2024-04-12'] } };
  expect(withShawwalFast(owing, day(1), settings)).toBe(owing);
  expect(fastedTodayIs(at(day(2), 12), settings, owing)).toBe('ask');
  expect(fastedTodayIs(at(day(2), 12), settings, withMadeUp(owing, day(2)))).toBeNull();
  expect(fastedTodayIs(at(day(3), 12), settings, withMadeUp(owing, day(2)))).toBe('six');

  let person: PersonRecords = owing;
  for (const n of [3, 2, 5, 6, 7, 8, 9]) person = withShawwalFast(person, day(n), settings);
  expect(person.shawwal).toEqual({ year: 1446, days: [2, 3, 5, 6, 7, 8].map(day) });
  expect(withoutShawwalFast(person, day(5)).shawwal.days).toEqual([2, 3, 6, 7, 8].map(day));
  expect(shawwalCount(at(day(30), 12), settings, person)).toEqual({
    year: 1446,
    done: 6,
    fastedToday: false,
    daysLeft: 0,
  });
  expect(shawwalCount(at(day(30), 12), inChicago(), person)).toBeNull();
});
