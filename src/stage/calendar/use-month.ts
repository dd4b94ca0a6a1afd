import { useCallback } from 'react';
import { placeDateAt } from '@/core/prayer/civil-date';
import { type CalendarCell, calendarMonthView, calendarToday } from '@/core/stage/calendar';
import { cellLabel, monthHeading } from '@/core/stage/month-words';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';

/** All that a calendar says of a month. */
export const useMonth = (offset: number) =>
  useView(
    (now, chosen, i18n) => {
      const today = calendarToday(now, chosen);
      const month = calendarMonthView(now, offset, chosen.hijriAdjustDays, i18n, today);
      return {
        month,
        heading: monthHeading(month, today, chosen.hijriAdjustDays, i18n),
        today: placeDateAt(now, chosen.location.zone ?? ''),
      };
    },
    [offset],
  );

/** A day as it is read out. */
export function useCellLabel() {
  const i18n = useI18n();
  const adjustDays = settings.use(({ hijriAdjustDays }) => hijriAdjustDays);
  return useCallback((cell: CalendarCell) => cellLabel(cell, i18n, adjustDays), [i18n, adjustDays]);
}
