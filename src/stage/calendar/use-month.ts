import { useCallback } from 'react';
import type { Settings } from '@/core/document/document';
import { reckoningOf } from '@/core/masjid/reckoning';
import { type CalendarCell, calendarMonthView, calendarToday } from '@/core/stage/calendar';
import { cellLabel, monthHeading } from '@/core/stage/month-words';
import type { I18n } from '@/core/text/i18n';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';

/** A month `offset` months from the current one, ready to draw. */
export function monthOf(offset: number, now: Date, chosen: Settings, i18n: I18n) {
  const reckoning = reckoningOf(chosen);
  const today = calendarToday(now, chosen);
  const month = calendarMonthView(now, offset, reckoning, i18n, today);
  return { month, heading: monthHeading(month, today, reckoning, i18n) };
}

export type Month = ReturnType<typeof monthOf>;

export const useMonth = (offset: number) => useView((...moment) => monthOf(offset, ...moment), [offset]);

/** Returns what a screen reader says for a day. */
export function useCellLabel() {
  const i18n = useI18n();
  const reckoning = useView((_, chosen) => reckoningOf(chosen));
  return useCallback((cell: CalendarCell) => cellLabel(cell, i18n, reckoning), [i18n, reckoning]);
}
