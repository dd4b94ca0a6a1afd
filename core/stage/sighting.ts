import { hijriMonth, localDay } from '@/core/prayer/hijri';
import { HIJRI_ADJUST_LIMIT } from '@/core/prayer/terms';
import { SHORT_DATE } from '@/core/text/date-forms';
import type { I18n } from '@/core/text/i18n';

// The month begins where the user is on the day their community saw the moon. An adjustment of +1 means a day
// earlier than the Umm al-Qura calendar has it.

const KEYS = { 2: 'earlier2', 1: 'earlier1', 0: 'none', '-1': 'later1', '-2': 'later2' } as const;
type Adjustment = 2 | 1 | 0 | -1 | -2;

export type SightingLineView = {
  /** The state, the word that invites a change, and the line made of both. */
  text: string;
  change: string;
  label: string;
  parts: { text: string; is: 'text' | 'change' | 'between' }[];
  adjusted: boolean;
};

export function moonSightingLine(adjustDays: number, i18n: I18n): SightingLineView {
  const key = KEYS[within(adjustDays)];
  const text = i18n.t(`calendar.sighting.${key}`);
  const change = i18n.t('calendar.sighting.change');
  return {
    text,
    change,
    label: i18n.t('calendar.sighting.line', { text, change }),
    parts: i18n.parts('calendar.sighting.line', { text, change }).map((part) => ({
      text: part.text,
      is: !part.value ? 'between' : part.text === change ? 'change' : 'text',
    })),
    adjusted: key !== 'none',
  };
}

export type SightingSheetView = {
  title: string;
  lead: string;
  question: string;
  rows: { adjustDays: Adjustment; label: string; date: string; chosen: boolean; toast: string }[];
  /** The button that offers two more days, until they are there. */
  more: string | null;
  note: string;
};

export function moonSightingSheet(
  now: Date,
  adjustDays: number,
  i18n: I18n,
  { more = false, today }: { more?: boolean; today?: { hijri: Date } } = {},
): SightingSheetView {
  const current = within(adjustDays);
  const [first] = hijriMonth(today?.hijri ?? now, 0, current).days;
  const wide = more || Math.abs(current) === HIJRI_ADJUST_LIMIT;
  const offered: Adjustment[] = wide ? [2, 1, 0, -1, -2] : [1, 0, -1];
  return {
    title: i18n.t('calendar.sighting.title'),
    lead: i18n.t('calendar.sighting.lead'),
    question: i18n.t('calendar.sighting.question', { month: i18n.hijriParts(first.date, current).month }),
    rows: offered.map((days) => ({
      adjustDays: days,
      label: i18n.t(`calendar.sighting.row.${KEYS[days]}`),
      date: i18n.dateWith(localDay(first.date, current - days), SHORT_DATE),
      chosen: days === current,
      toast: i18n.t(days === 0 ? 'calendar.sighting.chosenNone' : 'calendar.sighting.chosen'),
    })),
    more: wide ? null : i18n.t('calendar.sighting.more'),
    note: i18n.t('calendar.sighting.note', { section: i18n.t('settingsR3.calendar') }),
  };
}

function within(adjustDays: number): Adjustment {
  const days = Math.min(HIJRI_ADJUST_LIMIT, Math.max(-HIJRI_ADJUST_LIMIT, Math.round(adjustDays)));
  return (days || 0) as Adjustment;
}
