import { toLocalDate } from '@/core/prayer/civil-date';
import type { Reckoning } from '@/core/prayer/hijri';
import { hijriMonth } from '@/core/prayer/hijri';
import type { I18n } from '@/core/text/i18n';
import type { CalendarCell, CalendarMonthView, CalendarToday } from './calendar';

/** The month's name, and under it its year and the civil months that it lies in. */
export function monthHeading(
  { offset, range }: Pick<CalendarMonthView, 'offset' | 'range'>,
  { hijri }: Pick<CalendarToday, 'hijri'>,
  reckoning: Reckoning,
  i18n: I18n,
): { name: string; sub: string } {
  const [first] = hijriMonth(hijri, offset, reckoning).days;
  const { month, year } = i18n.hijriParts(first.date, reckoning);
  return { name: month, sub: i18n.t('home.calendar.sub', { year: i18n.t('hijri.year', { year }), range }) };
}

/** What a screen reader says for a day. */
export function cellLabel(
  { date, classes }: Pick<CalendarCell, 'date' | 'classes'>,
  i18n: I18n,
  reckoning: Reckoning,
): string {
  const day = toLocalDate(date);
  const words = `${i18n.date(day)}, ${i18n.hijri(day, reckoning)}`;
  return classes.includes('today') ? `${i18n.t('home.deck.today')}, ${words}` : words;
}

/** The day of the month alone: "Mar 25" as "25". */
export const civilDay = ({ gregorian }: Pick<CalendarCell, 'gregorian'>) => gregorian.replace(/^\D+/, '');
