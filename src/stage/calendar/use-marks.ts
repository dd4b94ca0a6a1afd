import { calendarMarksView } from '@/core/companion/calendar-marks';
import { todayAt } from '@/core/prayer/civil-date';
import type { CalendarMonthView } from '@/core/stage/calendar';
import { person } from '@/src/state/records';
import { useView } from '@/src/state/use-view';

/** The fasts kept for later and the last ten nights among a month's days. */
export function useMarks({ cells }: Pick<CalendarMonthView, 'cells'>) {
  const records = person.use();
  return useView(
    (now, chosen, i18n) => {
      const today = todayAt(now, chosen);
      const dates = cells.filter(({ classes }) => !classes.includes('out')).map(({ date }) => date);
      const { marks, legend } = calendarMarksView(dates, today, chosen, records, i18n);
      return { marks: Object.fromEntries(marks), legend };
    },
    [cells, records],
  );
}
