import type { Settings } from '@/core/document/document';
import { reckoningOf } from '@/core/masjid/reckoning';
import { hijriMonth, localDay, type Reckoning, sameDay } from '@/core/prayer/hijri';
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
  const key = KEYS[clampAdjustment(adjustDays)];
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
  settings: Settings,
  i18n: I18n,
  { more = false, today }: { more?: boolean; today?: { hijri: Date } } = {},
): SightingSheetView {
  const { t } = i18n;
  const current = clampAdjustment(settings.hijriAdjustDays);
  const reckoning = reckoningOf(settings);
  const first = hijriMonth(today?.hijri ?? now, 0, reckoning).days[0].date;
  const beginningBy = (by: Reckoning) => hijriMonth(localDay(first, 14), 0, by).days[0].date;
  // The Eid that a masjid announced fixes its month, and the months around it in part.
  const changesMonth = (adjustDays: Adjustment) => {
    const date = beginningBy(adjustDays);
    return (
      !sameDay(date, first) &&
      sameDay(date, beginningBy(reckoningOf({ ...settings, hijriAdjustDays: adjustDays })))
    );
  };
  const wide = more || Math.abs(current) === HIJRI_ADJUST_LIMIT;
  const all: Adjustment[] = wide ? [2, 1, 0, -1, -2] : [1, 0, -1];
  const offered = all.filter((days) => days === current || changesMonth(days));
  const fixed = offered.length === 1;
  const announced = fixed || !sameDay(first, beginningBy(current));
  return {
    title: t('calendar.sighting.title'),
    lead: t(fixed ? 'calendar.sighting.lead.announced' : 'calendar.sighting.lead'),
    question: t('calendar.sighting.question', { month: i18n.hijriParts(first, reckoning).month }),
    rows: offered.map((days) => {
      const chosen = days === current;
      return {
        adjustDays: days,
        label: t(`calendar.sighting.row.${chosen && announced ? 'announced' : KEYS[days]}`),
        date: i18n.dateWith(chosen ? first : beginningBy(days), SHORT_DATE),
        chosen,
        toast: t(days === 0 ? 'calendar.sighting.chosenNone' : 'calendar.sighting.chosen'),
      };
    }),
    more: wide || fixed ? null : t('calendar.sighting.more'),
    note: t(fixed ? 'calendar.sighting.note.announced' : 'calendar.sighting.note', {
      section: t('settingsR3.calendar'),
    }),
  };
}

function clampAdjustment(adjustDays: number): Adjustment {
  const days = Math.min(HIJRI_ADJUST_LIMIT, Math.max(-HIJRI_ADJUST_LIMIT, Math.round(adjustDays)));
  return (days || 0) as Adjustment;
}
