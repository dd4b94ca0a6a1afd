import type { Settings } from '@/core/document/document';
import type { PersonRecords } from '@/core/document/records';
import type { CivilDate } from '@/core/prayer/civil-date';
import type { I18n } from '@/core/text/i18n';
import { keptRings } from './make-up';
import { lastTenMarks } from './nights';

/** Marks of a day in the calendar: a fast kept for later, and the last-ten night that begins on its evening. */
export type CalendarMark = { kept: boolean; night: number | null; odd: boolean };
export type CalendarMarksView = { marks: Map<CivilDate, CalendarMark>; legend: string[] };

/** The marks of those dates that have any, and a legend of what they mean. */
export function calendarMarksView(
  dates: readonly CivilDate[],
  today: CivilDate,
  settings: Settings,
  person: PersonRecords,
  { t }: I18n,
): CalendarMarksView {
  const rings = keptRings(dates, today, settings, person);
  const nights = lastTenMarks(dates, settings);
  const marks = new Map(
    dates
      .filter((date) => rings.has(date) || nights.has(date))
      .map((date) => {
        const { night = null, odd = false } = nights.get(date) ?? {};
        return [date, { kept: rings.has(date), night, odd }];
      }),
  );
  const legend = [
    ...(rings.size > 0 ? [t('fast.calendar.kept')] : []),
    ...(nights.size > 0 ? [t('night.calendar')] : []),
  ];
  return { marks, legend };
}
