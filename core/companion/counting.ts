import type { Settings } from '@/core/document/document';
import { type PersonRecords, SHAWWAL_DAYS } from '@/core/document/records';
import { addDays, type CivilDate, todayAt } from '@/core/prayer/civil-date';
import type { I18n } from '@/core/text/i18n';
import { eidCardYear } from './eid-greeting';
import { type CompanionLine, fastLine, hadithLine, type QuestionChoice } from './lines';
import { canHaveMadeUp, fastsToMakeUp, goodDayToMakeUp } from './make-up';
import { fastedTodayIs, shawwalCount } from './shawwal';

// The cards that count fasts: those of Ramadan that are made up, and the six of Shawwal.

/** `done`: today's fast is counted already, and the button takes that back. */
export type CountAction = { label: string; done: boolean };
/** Counts yesterday's fast, for users who forgot it. */
export type CountYesterday = { day: CivilDate; label: string };
export type CountDots = { total: number; filled: number };

export type FastsCardView = {
  heading: string;
  title: string;
  sub: string;
  /** How long it is until the next Ramadan, and a remark when that is about a month. */
  notes: string[];
  dots: CountDots;
  line: CompanionLine | null;
  action: CountAction | null;
  yesterday: CountYesterday | null;
};

export type ShawwalCardView = {
  heading: string;
  title: string;
  count: string;
  left: string;
  dots: CountDots;
  line: CompanionLine;
  action: CountAction | null;
  yesterday: CountYesterday | null;
  complete: string;
  note: string;
};

export type ShawwalFast = 'six' | 'madeUp';
export type EidCardView = { year: number; title: string; body: string };

const SOON_DAYS = 14;
const MONTH_WEEKS = 4;

/** `turn` picks the line that is quoted. */
export function fastsCardView(
  now: Date,
  settings: Settings,
  person: PersonRecords,
  i18n: I18n,
  turn = 0,
): FastsCardView | null {
  const fasts = fastsToMakeUp(now, settings, person);
  if (!fasts) return null;
  const { t } = i18n;
  const { kept, madeUp, left, madeUpToday, years, daysToRamadan, shaban } = fasts;
  const isDone = left === 0;
  const today = todayAt(now, settings);
  const yesterday = addDays(today, -1);
  const weeks = Math.round(daysToRamadan / 7);
  const before =
    daysToRamadan < SOON_DAYS
      ? t('fast.card.beforeDays', { days: i18n.count('day', daysToRamadan) })
      : t('fast.card.before', { weeks: i18n.count('week', weeks) });
  return {
    heading: years.length === 1 ? t('fast.card.heading', { year: years[0] }) : t('fast.card.headingAll'),
    title: isDone ? t('fast.card.done') : t('fast.card.left', { days: i18n.count('day', left) }),
    sub: t(isDone ? 'fast.card.done.sub' : 'fast.card.left.sub'),
    notes: isDone ? [] : [before, ...(shaban && weeks >= MONTH_WEEKS ? [t('fast.card.shaban')] : [])],
    dots: { total: kept, filled: madeUp },
    line: isDone ? null : fastLine(turn, i18n),
    action: madeUpToday
      ? { label: t('fast.card.accepted'), done: true }
      : canHaveMadeUp(today, settings, person)
        ? { label: t('fast.card.made'), done: false }
        : null,
    yesterday: canHaveMadeUp(yesterday, settings, person)
      ? { day: yesterday, label: t('fast.card.madeYesterday') }
      : null,
  };
}

/** For the evening before a recommended fast; "" on other days, and when nothing is to be made up. */
export const goodDayLine = (date: CivilDate, settings: Settings, person: PersonRecords, { t }: I18n) =>
  goodDayToMakeUp(date, settings, person) ? t('fast.goodDay') : '';

export function shawwalCardView(
  now: Date,
  settings: Settings,
  person: PersonRecords,
  i18n: I18n,
): ShawwalCardView | null {
  const count = shawwalCount(now, settings, person);
  if (!count) return null;
  const { t, number } = i18n;
  const { done, fastedToday, daysLeft } = count;
  const isComplete = done >= SHAWWAL_DAYS;
  const today = todayAt(now, settings);
  const yesterday = addDays(today, -1);
  const isCounted = fastedToday || person.fasts.madeUp.includes(today);
  const allSix = isComplete ? t('shawwal.card.allSix') : '';
  return {
    heading: t('shawwal.card.heading'),
    title: t('shawwal.card.title'),
    count: t('shawwal.card.count', { done: number(done), of: number(SHAWWAL_DAYS) }),
    left: t('shawwal.card.left', { days: i18n.count('day', isCounted ? daysLeft : daysLeft + 1) }),
    dots: { total: SHAWWAL_DAYS, filled: done },
    line: hadithLine('shawwal', i18n),
    action: isCounted
      ? { label: allSix || t('shawwal.card.accepted'), done: true }
      : isComplete
        ? null
        : { label: t('shawwal.card.fasted'), done: false },
    yesterday: fastedTodayIs(now, settings, person, yesterday)
      ? { day: yesterday, label: t('shawwal.card.fastedYesterday') }
      : null,
    complete: allSix,
    note: t('shawwal.card.note'),
  };
}

/**
 * Asks users who also owe days of Ramadan whether their fast, today's or yesterday's, was one of those or one of the
 * six.
 */
export const shawwalWhichView = ({ t }: I18n, ofYesterday = false) => ({
  title: t(ofYesterday ? 'shawwal.which.titleYesterday' : 'shawwal.which.title'),
  lead: t(ofYesterday ? 'shawwal.which.leadYesterday' : 'shawwal.which.lead'),
  choices: (['six', 'madeUp'] as const).map(
    (value): QuestionChoice<ShawwalFast> => ({ value, label: t(`shawwal.which.${value}`), selected: false }),
  ),
  note: t('shawwal.which.note'),
});

export function eidCardView(
  now: Date,
  settings: Settings,
  person: PersonRecords,
  { t }: I18n,
): EidCardView | null {
  const year = eidCardYear(now, settings, person);
  return year === null ? null : { year, title: t('fast.eid.title'), body: t('fast.eid.body') };
}
