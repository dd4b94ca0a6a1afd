import { describe, expect, test } from 'vitest';
import type { Settings } from '@/core/document/document';
import { defaultPersonRecords, type FastRecords, type PersonRecords } from '@/core/document/records';
import { addDays, todayAt } from '@/core/prayer/civil-date';
import { movePhoneTo } from '@/core/test-setup';
import { createI18n } from '@/core/text/i18n';
import { fastsCardView, shawwalCardView } from './counting';
import {
  calendarFastView,
  fastPagesRow,
  todaysFastView,
  withCalendarFast,
  withFastChoice,
  withNextFast,
  withNoticedLater,
} from './fast-day';
import { withMadeUp } from './fast-records';
import { fastLine } from './lines';
import { at, from, inChicago } from './sample';
import { withoutFastOn, withShawwalFast } from './shawwal';

movePhoneTo('America/Chicago');

// Ramadan 1447 is from 2026-02-18 to 2026-03-19, and the next one begins on 2027-02-08.

const i18n = createI18n('en-US');
const counting = inChicago({ fasting: { optIn: true, askedYear: 1447 } });
const records = (fasts: Partial<FastRecords> = {}): PersonRecords => {
  const person = defaultPersonRecords();
  return { ...person, fasts: { ...person.fasts, ...fasts } };
};
const rowOn = (date: string, fasts?: Partial<FastRecords>, settings = counting) =>
  fastPagesRow(at(date, 12), settings, records(fasts), i18n);

describe('today’s fast', () => {
  test.each([
    [{}, 'Today’s fast', `Fasting · Iftar ${i18n.time(from('2026-02-25', 'maghrib'))}`, 'change'],
    [{ keptForLater: ['2026-02-25'] }, 'Today’s fast', 'Kept for later, whenever it’s easy', 'change'],
    [{ daysOffSince: '2026-02-25' }, 'A few days off', 'Since today', 'fastAgain'],
    [{ daysOffSince: '2026-02-22' }, 'A few days off', 'Since Sunday', 'fastAgain'],
    [{ daysOffSince: '2026-02-18' }, 'A few days off', 'Since Feb 18', 'fastAgain'],
  ])('with %j: %s, %s', (fasts, title, detail, does) => {
    expect(rowOn('2026-02-25', fasts)).toMatchObject({ title, detail, does });
  });

  test('shows only in Ramadan, to users who count their fasts', () => {
    expect([rowOn('2026-02-25', {}, inChicago()), rowOn('2026-03-21')]).toEqual([null, null]);
  });

  test('its sheet shows the answer that holds, and each answer can be taken back', () => {
    const day = '2026-02-25';
    const answerOf = (person: PersonRecords) =>
      todaysFastView(day, 'today', at(day, 12), counting, person, i18n).choices.find(
        ({ selected }) => selected,
      )?.value;
    let person = records();
    expect(answerOf(person)).toBe('fasting');
    for (const choice of ['today', 'few', 'fasting', 'few', 'today', 'fasting'] as const) {
      person = withFastChoice(person, choice, day, 0);
      expect(answerOf(person)).toBe(choice);
    }
    expect(person).toEqual(records());
  });

  test('who fasts again after iftar keeps that day for later, and begins with the next', () => {
    const [person, day] = [records({ daysOffSince: '2026-02-24' }), '2026-02-25'];
    const keptFrom = (now: Date) => withNextFast(person, now, counting).fasts;
    expect(keptFrom(from(day, 'maghrib', -1))).toMatchObject({ keptForLater: ['2026-02-24'] });
    expect(keptFrom(from(day, 'maghrib'))).toMatchObject({
      keptForLater: ['2026-02-24', day],
      daysOffSince: null,
    });
  });

  test('opened by a notice, it asks only how long, and after Ramadan nothing', () => {
    const viewOn = (date: string) =>
      todaysFastView('2026-02-25', 'later', at(date, 12), counting, records(), i18n);
    const view = viewOn('2026-02-26');
    expect(view.choices.map(({ label }) => label)).toEqual(['Just today', 'For a few days']);
    expect(viewOn('2026-03-20')).toMatchObject({ title: 'Kept for later', ask: '', choices: [] });
    expect(view.line?.reference).toBe('Surah Al-Baqara 2:185');
  });

  test('an old notice that is answered late doesn’t end the days off', () => {
    const [day, person] = ['2026-02-25', records({ daysOffSince: '2026-02-25' })];
    expect(withNoticedLater(person, day, 0)).toBe(person);
    expect(withNoticedLater(records(), day, 0).fasts.keptForLater).toEqual([day]);
  });

  test('in the calendar a day within the days off can’t be changed by itself', () => {
    const view = (date: string, fasts?: Partial<FastRecords>) =>
      calendarFastView(date, at('2026-02-26', 12), counting, records(fasts), i18n);
    expect(view('2026-02-26', { daysOffSince: '2026-02-25' })?.choices).toEqual([]);
    expect(view('2026-02-26')).toMatchObject({ title: 'Day 9 of Ramadan', lead: 'Thu, Feb 26' });
    expect(view('2026-03-20')).toBeNull();
  });

  test('a day that was kept can be changed, also if Ramadan has moved or another year is counted', () => {
    const person = records({ keptForLater: ['2026-02-18'] });
    const titleOf = (changed: Partial<Settings>) =>
      calendarFastView('2026-02-18', at('2026-04-10', 12), { ...counting, ...changed }, person, i18n)?.title;
    expect(titleOf({ hijriAdjustDays: -1 })).toBe('Fasts to make up');
    expect(titleOf({ fasting: { optIn: true, askedYear: 1448 } })).toBe('Day 1 of Ramadan');
  });

  test('once Ramadan is over, each day of days off that nobody ended can be changed', () => {
    const [day, eid] = ['2026-02-26', '2026-03-20'];
    const person = records({ daysOffSince: '2026-02-25' });
    const answerOf = (now: PersonRecords) =>
      calendarFastView(day, at(eid, 12), counting, now, i18n)?.choices.find(({ selected }) => selected)
        ?.value;
    expect(answerOf(person)).toBe('kept');
    const fasted = withCalendarFast(person, 'fasting', day, at(eid, 12), counting);
    expect(answerOf(fasted)).toBe('fasting');
    expect([fasted.fasts.keptForLater.length, fasted.fasts.daysOffSince]).toEqual([22, null]);
  });
});

test.each([
  ['2027-01-25', ['Before Ramadan, in about 2 weeks']],
  ['2027-01-26', ['Before Ramadan, in 13 days']],
  ['2027-01-14', ['Before Ramadan, in about 4 weeks', 'Ramadan is about a month away']],
])('on %s, what is left to make up is due %j', (date, notes) => {
  const card = fastsCardView(at(date, 12), counting, records({ keptForLater: ['2026-02-25'] }), i18n);
  expect(card).toMatchObject({ heading: 'From Ramadan 1447', title: '1 day to make up' });
  expect(card?.notes).toEqual(notes);
});

test('the last day made up is thanked for on that day', () => {
  const person = records({ keptForLater: ['2026-02-25'], madeUp: ['2026-04-06'] });
  const card = fastsCardView(at('2026-04-06', 12), counting, person, i18n);
  expect(card).toMatchObject({
    title: 'All made up',
    notes: [],
    action: { done: true }, // and can be taken back
    dots: { total: 1, filled: 1 },
  });
  expect(fastsCardView(at('2026-04-07', 12), counting, person, i18n)).toBeNull();
});

test.each([
  ['2026-03-20', false, false], // Eid al-Fitr
  ['2026-03-21', true, false],
  ['2026-03-22', true, true],
  ['2026-05-27', false, true], // Eid al-Adha, after the Day of Arafah
  ['2026-05-30', false, false],
  ['2026-05-31', true, false],
])('on %s a fast can be made up: %s, and one of the day before counted: %s', (date, can, could) => {
  const owing = records({ keptForLater: ['2026-02-25', '2026-02-26'] });
  const card = fastsCardView(at(date, 12), counting, owing, i18n);
  expect(card?.action).toEqual(can ? { label: 'I made one up today', done: false } : null);
  expect(card?.yesterday?.day).toBe(could ? addDays(date, -1) : undefined);
  const counted = withMadeUp(owing, addDays(date, -1));
  expect(fastsCardView(at(date, 12), counting, counted, i18n)?.yesterday).toBeNull();
});

test('a fast made up today is none of the six as well', () => {
  const settings = inChicago({ shawwal: { optIn: true, askedYear: 1447 } });
  const card = (person: PersonRecords) => shawwalCardView(at('2026-03-26', 12), settings, person, i18n);
  expect(card(records())?.action?.done).toBe(false);
  expect(card(records({ madeUp: ['2026-03-26'] }))).toMatchObject({
    count: '0 of 6',
    action: { done: true },
  });
});

test('a fast counted by mistake is taken back from where it was counted', () => {
  const settings = inChicago({ shawwal: { optIn: true, askedYear: 1447 } });
  const madeUp = records({ madeUp: ['2026-03-26'] });
  expect(withoutFastOn(madeUp, '2026-03-26').fasts.madeUp).toEqual([]);
  const both = withShawwalFast(madeUp, '2026-03-26', settings);
  const { fasts, shawwal } = withoutFastOn(both, '2026-03-26');
  expect([fasts.madeUp, shawwal.days]).toEqual([['2026-03-26'], []]);
});

test('a user who flies back over midnight has a day twice, and counts its fast once', () => {
  const settings = inChicago({ shawwal: { optIn: true, askedYear: 1447 } });
  const inZone = (zone: string) => ({ ...settings, location: { ...settings.location, zone } });
  const [tokyo, honolulu] = [inZone('Asia/Tokyo'), inZone('Pacific/Honolulu')];
  const evening = new Date('2026-03-26T10:00:00Z');
  const landed = new Date('2026-03-26T18:00:00Z');
  const today = todayAt(evening, tokyo);
  expect(todayAt(landed, honolulu)).toBe(today);

  const person = withShawwalFast(records(), today, tokyo);
  expect(shawwalCardView(landed, honolulu, person, i18n)).toMatchObject({
    count: '1 of 6',
    action: { label: 'May Allah accept it', done: true },
  });
  expect(withShawwalFast(person, today, honolulu)).toBe(person);
});

test('the lines on fasting come in their turn, without end', () => {
  const [first, second] = [0, 1].map((turn) => fastLine(turn, i18n));
  expect([fastLine(2, i18n), fastLine(-1, i18n)]).toEqual([first, second]);
  expect([first.text.endsWith('up].”'), second.text.endsWith(' …”')]).toEqual([true, true]);
});
