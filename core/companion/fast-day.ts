import type { Settings } from '@/core/document/document';
import type { PersonRecords } from '@/core/document/records';
import { reckoningOf } from '@/core/masjid/reckoning';
import { addDays, type CivilDate, todayAt, toLocalDate } from '@/core/prayer/civil-date';
import type { Reckoning } from '@/core/prayer/hijri';
import { MONTH_DAY, SHORT_DATE } from '@/core/text/date-forms';
import type { I18n } from '@/core/text/i18n';
import { countsOn } from './fast-count';
import {
  fastDayState,
  inDaysOff,
  withDaysOff,
  withEndedDaysOffClosed,
  withFastedOn,
  withFastingAgain,
  withFastingToday,
  withJustToday,
  withKeptForLater,
} from './fast-records';
import { type CompanionLine, fastLine, type QuestionChoice } from './lines';
import { iftarOn, inRamadan, ramadanDayOf } from './ramadan';

// The user doesn't have to confirm a fast. They only mark a day without one: kept for later, or the first of a few
// days off.

/** Today's fast among today's prayer times, and what its button does. */
export type FastPagesRow = {
  title: string;
  detail: string;
  action: string;
  does: 'change' | 'fastAgain' | null;
};

export type FastChoice = 'fasting' | 'today' | 'few';
export type FastSheetView<Choice> = {
  title: string;
  lead: string;
  line: CompanionLine | null;
  ask: string;
  choices: QuestionChoice<Choice>[];
  note: string;
};

/** Null outside Ramadan, and for users who don't count their fasts. */
export function fastPagesRow(
  now: Date,
  settings: Settings,
  person: PersonRecords,
  i18n: I18n,
): FastPagesRow | null {
  const { t } = i18n;
  const today = todayAt(now, settings);
  if (!countsOn(today, settings)) return null;
  const state = fastDayState(person, today, reckoningOf(settings));
  if (state === 'daysOff') {
    const detail = daysOffSinceText(person.fasts.daysOffSince ?? today, today, i18n);
    return { title: t('fast.day.daysOff'), detail, action: t('fast.day.again'), does: 'fastAgain' };
  }
  const iftar = iftarOn(today, settings);
  const fasting = iftar ? t('fast.day.fasting', { time: i18n.time(iftar) }) : '';
  return {
    title: t('fast.day.title'),
    detail: state === 'fasting' ? fasting : t('fast.day.kept'),
    action: t('fast.day.change'),
    does: 'change',
  };
}

/** Ends the days off with the next fast: today's, or after its iftar tomorrow's. */
export function withNextFast(person: PersonRecords, now: Date, settings: Settings): PersonRecords {
  const today = todayAt(now, settings);
  const iftar = iftarOn(today, settings);
  const isOver = iftar !== null && now >= iftar;
  return withFastingAgain(person, isOver ? addDays(today, 1) : today, reckoningOf(settings));
}

/**
 * Asks how the day is spent. Opened from today's times, or from a notice by users who will make the day up later. An old
 * notice that is answered after Ramadan keeps its day alone: nothing could end days off by then.
 */
export function todaysFastView(
  day: CivilDate,
  from: 'today' | 'later',
  now: Date,
  settings: Settings,
  person: PersonRecords,
  i18n: I18n,
): FastSheetView<FastChoice> {
  const { t } = i18n;
  const reckoning = reckoningOf(settings);
  const isLater = from === 'later';
  const asks = !isLater || inRamadan(now, settings);
  const iftar = iftarOn(day, settings);
  const answer = ({ daysOff: 'few', keptForLater: 'today', fasting: 'fasting' } as const)[
    fastDayState(person, day, reckoning)
  ];
  const choices: Omit<QuestionChoice<FastChoice>, 'selected'>[] = [
    {
      value: 'fasting',
      label: t('fast.today.fasting'),
      help: iftar ? t('fast.today.fasting.help', { time: i18n.time(iftar) }) : undefined,
    },
    {
      value: 'today',
      label: t(isLater ? 'fast.later.today' : 'fast.notice.later'),
      help: t('fast.later.today.help'),
    },
    { value: 'few', label: t('fast.later.few'), help: t('fast.later.few.help') },
  ];
  return {
    title: t(isLater ? 'fast.later.title' : 'fast.day.title'),
    lead: isLater
      ? t('fast.later.lead')
      : t('fast.today.lead', { day: i18n.number(ramadanDayOf(day, reckoning) ?? 0) }),
    line: isLater ? fastLine(EASE_LINE, i18n) : null,
    ask: isLater && asks ? t('fast.later.ask') : '',
    choices: asks
      ? choices.slice(isLater ? 1 : 0).map((choice) => ({ ...choice, selected: choice.value === answer }))
      : [],
    note: t('fast.later.note'),
  };
}

export const withFastChoice = (
  person: PersonRecords,
  choice: FastChoice,
  day: CivilDate,
  reckoning: Reckoning,
): PersonRecords =>
  ({ fasting: withFastingToday, today: withJustToday, few: withDaysOff })[choice](person, day, reckoning);

/**
 * Changes any day of a Ramadan whose fasts are counted, and any other day that was kept for later: the calendar may have
 * been adjusted since, or another year be counted. Null for the rest.
 */
export function calendarFastView(
  day: CivilDate,
  now: Date,
  settings: Settings,
  person: PersonRecords,
  i18n: I18n,
): FastSheetView<'fasting' | 'kept'> | null {
  const { t } = i18n;
  const reckoning = reckoningOf(settings);
  const state = fastDayState(
    withEndedDaysOffClosed(person, todayAt(now, settings), reckoning),
    day,
    reckoning,
  );
  if (!countsOn(day, settings) && state !== 'keptForLater') return null;
  const inStretch = state === 'daysOff';
  const ramadanDay = ramadanDayOf(day, reckoning);
  return {
    title: ramadanDay ? t('ramadan.day', { day: i18n.number(ramadanDay) }) : t('fast.card.headingAll'),
    lead: i18n.dateWith(toLocalDate(day), SHORT_DATE),
    line: null,
    ask: inStretch ? t('fast.calendar.inStretch') : '',
    choices: inStretch
      ? []
      : [
          { value: 'fasting', label: t('fast.calendar.fasting'), selected: state === 'fasting' },
          {
            value: 'kept',
            label: t('fast.calendar.keptChoice'),
            help: t('fast.calendar.keptChoice.help'),
            selected: state === 'keptForLater',
          },
        ],
    note: t('fast.later.note'),
  };
}

/** Keeps a day for later from its notice, which may be an old one: days off that have begun since go on. */
export const withNoticedLater = (person: PersonRecords, day: CivilDate, reckoning: Reckoning) =>
  inDaysOff(person, day, reckoning) ? person : withJustToday(person, day, reckoning);

/** Days off whose Ramadan is over become single days first, so that each can be changed. */
export function withCalendarFast(
  person: PersonRecords,
  choice: 'fasting' | 'kept',
  day: CivilDate,
  now: Date,
  settings: Settings,
): PersonRecords {
  const closed = withEndedDaysOffClosed(person, todayAt(now, settings), reckoningOf(settings));
  return choice === 'kept' ? withKeptForLater(closed, day) : withFastedOn(closed, day);
}

/** "Allah intends for you ease": the second of the lines on fasting. */
const EASE_LINE = 1;

function daysOffSinceText(since: CivilDate, today: CivilDate, i18n: I18n): string {
  if (since >= today) return i18n.t('fast.day.sinceToday');
  const inWeek = since > addDays(today, -7);
  const day = i18n.dateWith(toLocalDate(since), inWeek ? { weekday: 'long' } : MONTH_DAY);
  return i18n.t('fast.day.since', { day });
}
