import { expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { defaultDeviceRecords, defaultPersonRecords } from '@/core/document/records';
import { prayersAt } from '@/core/document/updaters';
import { todayAt, weekdayOf, zoneInstant } from '@/core/prayer/civil-date';
import { movePhoneTo } from '@/core/test-setup';
import { createI18n } from '@/core/text/i18n';
import { eidCardView, fastsCardView, shawwalCardView } from './counting';
import { withEidSeen } from './eid-greeting';
import { withFastChoice } from './fast-day';
import { withFastingAgain, withMadeUp } from './fast-records';
import { withNotNow } from './invitation';
import { iftarLineView, invitationView, nightCardView, tasbihView } from './prayer-cards';
import { companionQuestion, withAnswer } from './questions';
import { hijriOn } from './ramadan';
import { seasonal } from './season';
import { fastedTodayIs, withShawwalFast } from './shawwal';

const MINUTE_MS = 60_000;
const STEP_MINUTES = 20;

/** The year 1447, with a Ramadan of 30 days. */
const FIRST_DAY = '2025-06-26';
const LAST_DAY = '2026-06-15';

const PLACES = [
  { label: 'Chicago', lat: 41.88, lng: -87.63, zone: 'America/Chicago' },
  { label: 'Oslo', lat: 59.91, lng: 10.75, zone: 'Europe/Oslo' },
  { label: 'Jakarta', lat: -6.21, lng: 106.85, zone: 'Asia/Jakarta' },
];

/**
 * Lives through a year with the app, and returns on which Hijri days each card and question showed. With `answers` the
 * user says yes to every question, takes the 5th to the 7th of Ramadan off, makes a day up each Monday, and fasts the
 * six of Shawwal as soon as possible. Without, they close every question.
 */
function liveThrough(location: Settings['location'], answers = true) {
  const i18n = createI18n('en-US');
  let settings: Settings = { ...defaultSettings(), setupComplete: true, location };
  let person = defaultPersonRecords();
  let device = defaultDeviceRecords();
  person = { ...person, companion: { ...person.companion, firstSeen: FIRST_DAY } };
  const seen: Record<string, string[]> = {};

  const end = Number(zoneInstant(LAST_DAY, 0, location.zone ?? ''));
  for (
    let at = Number(zoneInstant(FIRST_DAY, 0, location.zone ?? ''));
    at < end;
    at += STEP_MINUTES * MINUTE_MS
  ) {
    const now = new Date(at);
    const today = todayAt(now, settings);
    const { day, month } = hijriOn(today, 0);
    const note = (what: string) => {
      const date = `${month}/${day}`;
      seen[what] ??= [];
      if (seen[what].at(-1) !== date) seen[what].push(date);
    };

    const question = companionQuestion(now, settings, person, i18n);
    if (question) {
      note(`asks ${question.kind}`);
      const answer = question.kind === 'level' ? 'full' : 'yes';
      settings = withAnswer(settings, question, answers ? answer : question.answerWhenClosed);
    }

    const context = prayersAt(now, settings);
    const season = seasonal(context, settings);
    if (season.which === 'season') note(season.season);
    if (answers && month === 9 && day === 5) person = withFastChoice(person, 'few', today, 0);
    if (answers && month === 9 && day === 8) person = withFastingAgain(person, today, 0);

    if (iftarLineView(context, settings, person, i18n)) note('iftar');
    if (nightCardView(context, settings, i18n)) note('night');
    if (tasbihView(context, settings, device, i18n)) note('tasbih');
    const invitation = invitationView(context, settings, device, i18n);
    if (invitation) {
      note(invitation.kind);
      device = withNotNow(device, invitation.kind, invitation.window);
      expect(invitationView(context, settings, device, i18n)).toBeNull();
    }
    const eid = eidCardView(now, settings, person, i18n);
    if (eid) {
      note('eid');
      person = withEidSeen(person, eid.year);
    }
    const shawwal = shawwalCardView(now, settings, person, i18n);
    if (shawwal) note(shawwal.complete ? 'six kept' : 'six');
    if (fastedTodayIs(now, settings, person)) person = withShawwalFast(person, today, settings);
    if (fastsCardView(now, settings, person, i18n)) note('fasts');
    if (
      month !== 9 &&
      weekdayOf(today) === 1 &&
      person.fasts.madeUp.length < person.fasts.keptForLater.length
    ) {
      person = withMadeUp(person, today);
    }
  }
  return { seen, person };
}

const days = (month: number, from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => `${month}/${from + index}`);

test.each(PLACES)('a year in $label: each card and question in its time, and no longer', (place) => {
  movePhoneTo(place.zone);
  const { seen, person } = liveThrough(place);

  // Asked once: a week after the first day, on the eve of Ramadan, and on the day after Eid.
  expect([seen['asks level'], seen['asks fasting'], seen['asks shawwal']]).toEqual([
    ['1/8'],
    ['8/29'],
    ['10/2'],
  ]);

  expect(seen.iftar).toEqual([...days(9, 1, 4), ...days(9, 8, 30)]);
  expect(seen.night).toEqual(days(9, 20, 30));
  expect(seen.eid).toEqual(['10/1']);
  expect(seen.eidFitr).toEqual(['9/30', '10/1']); // from its eve on
  expect(seen.arafah).toEqual(['12/9']);
  expect(seen.eidAdha).toEqual(['12/9', '12/10']);

  expect(person.fasts.keptForLater).toEqual(['2026-02-22', '2026-02-23', '2026-02-24']);
  expect(person.fasts.madeUp).toHaveLength(3);
  expect(seen.fasts.every((date) => date.startsWith('10/') || date.startsWith('11/'))).toBe(true);
  expect(seen.six).toEqual(days(10, 2, 7));
  expect(seen['six kept']).toEqual(days(10, 7, 29));
  expect(person.shawwal.days).toHaveLength(6);

  // Two thoughts on every day of the year; the rest once the person has asked for all of it.
  const year = seen.question.length;
  expect([year, seen.verse.length]).toEqual([354, 354]);
  expect([seen.deed.length, seen.tasbih.length, seen.deed[0]]).toEqual([year - 7, year - 7, '1/8']);
});

test('a user who closes the questions isn’t asked again, and nothing is counted', () => {
  movePhoneTo(PLACES[0].zone);
  const { seen, person } = liveThrough(PLACES[0], false);
  expect([seen['asks level'], seen['asks fasting'], seen['asks shawwal']]).toEqual([
    ['1/8'],
    ['8/29'],
    ['10/2'],
  ]);
  expect([seen.eid, seen.fasts, seen.six, seen.tasbih, seen.deed]).toEqual(Array(5).fill(undefined));
  expect(seen.iftar).toEqual(days(9, 1, 30));
  expect(person.fasts.keptForLater).toEqual([]);
});
