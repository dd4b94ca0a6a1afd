import type { Settings } from '@/core/document/document';
import { toCalcSettings } from '@/core/document/updaters';
import { jumuahSessions } from '@/core/masjid/jumuah';
import { MINUTE_MS } from '@/core/numbers';
import { type CivilDate, civilDateAt, FRIDAY } from '@/core/prayer/civil-date';
import { computePrayerContext } from '@/core/prayer/context';
import type { Reckoning } from '@/core/prayer/hijri';
import {
  adjustDaysOf,
  daysBetween,
  type HijriEvent,
  hijriDisplayDate,
  hijriMonth,
  hijriOf,
  isWhiteDay,
  localDay,
  placeDay,
  sameDay,
  upcomingEvents,
} from '@/core/prayer/hijri';
import { LONG_DATE, MONTH_DAY, SHORT_DATE } from '@/core/text/date-forms';
import type { I18n } from '@/core/text/i18n';
import { moonSightingLine, type SightingLineView } from './sighting';

// A month of the Hijri calendar and the coming events, ready to be drawn.

export const CALENDAR_MONTH_LIMIT = 12;

const AFTER_JUMUAH_MS = 30 * MINUTE_MS;
const EVERY_EVENT = 1000;

export type CalendarToday = {
  /** The day whose Hijri date is shown; for those who count from maghrib it can be tomorrow. */
  hijri: Date;
  /** When jumuah counts as over; null unless it is Friday. */
  jumuahEnds: Date | null;
  day: Date;
};

export function calendarToday(now: Date, settings: Settings): CalendarToday {
  const day = placeDay(now, settings.location.zone ?? '');
  return {
    hijri: hijriDisplayDate(now, settings),
    jumuahEnds: day.getDay() === FRIDAY ? jumuahEnd(now, settings) : null,
    day,
  };
}

const justNow = (now: Date): CalendarToday => ({ hijri: now, jumuahEnds: null, day: now });

export type CalendarEventView = { id: HijriEvent['id']; title: string; detail: string };

/** An event by its distance: "Ashura in 5 days". */
export function eventView(event: HijriEvent, i18n: I18n, reckoning: Reckoning): CalendarEventView {
  const name = eventName(event, i18n, reckoning);
  const title = event.underway
    ? i18n.t('event.when.now', { event: name })
    : event.inDays === 0
      ? i18n.t('event.when.today', { event: name })
      : event.inDays === 1
        ? i18n.t('event.when.tomorrow', { event: name })
        : i18n.t('event.when.days', { event: name, days: i18n.count('day', event.inDays) });
  return { id: event.id, title, detail: i18n.t('event.detail', eventDates(event, i18n, reckoning)) };
}

/** An event by its date: "Ashura · Thu, Jun 25". */
export function datedEventView(event: HijriEvent, i18n: I18n, reckoning: Reckoning): CalendarEventView {
  const { hijri, date } = eventDates(event, i18n, reckoning);
  const title = i18n.t('event.when.on', { event: eventName(event, i18n, reckoning), date });
  return { id: event.id, title, detail: hijri };
}

export type CalendarCardView = {
  label: string;
  title: string;
  year: string;
  gregorian: string;
  events: CalendarEventView[];
};

export function calendarCardView(
  now: Date,
  reckoning: Reckoning,
  i18n: I18n,
  count = 3,
  today = justNow(now),
): CalendarCardView {
  const hijri = i18n.hijriParts(today.hijri, reckoning);
  return {
    label: i18n.t('calendar.label'),
    title: i18n.t('hijri.dayMonth', hijri),
    year: i18n.t('hijri.year', hijri),
    gregorian: i18n.dateWith(today.day, LONG_DATE),
    events: comingUp(now, today, reckoning, count).map((event) => eventView(event, i18n, reckoning)),
  };
}

export type CalendarCell = {
  day: string;
  gregorian: string;
  classes: ('out' | 'friday' | 'white' | 'today')[];
  date: CivilDate;
};

export type CalendarMonthView = {
  title: string;
  /** The civil months that the Hijri month lies in. */
  range: string;
  weekdays: string[];
  cells: CalendarCell[];
  today: { title: string; gregorian: string };
  showToday: boolean;
  eventsLabel: string;
  events: CalendarEventView[];
  note: string;
  offset: number;
  canGoBack: boolean;
  canGoOn: boolean;
  sighting: SightingLineView;
};

/** The Hijri month that lies `monthOffset` months from the current one, in whole weeks. */
export function calendarMonthView(
  now: Date,
  monthOffset: number,
  reckoning: Reckoning,
  i18n: I18n,
  today = justNow(now),
): CalendarMonthView {
  const offset = Math.min(CALENDAR_MONTH_LIMIT, Math.max(-CALENDAR_MONTH_LIMIT, Math.round(monthOffset)));
  const { month, days } = hijriMonth(today.hijri, offset, reckoning);
  const first = days[0].date;
  const last = days[days.length - 1].date;
  const showToday = offset === 0;

  const cellOn = (date: Date): CalendarCell => {
    const hijri = hijriOf(date, reckoning);
    const inside = hijri.month === month;
    const classes = {
      out: !inside,
      friday: inside && date.getDay() === FRIDAY,
      white: inside && isWhiteDay(hijri),
      today: sameDay(date, today.day),
    };
    return {
      day: i18n.number(hijri.day),
      gregorian: i18n.dateWith(date, MONTH_DAY),
      classes: (['out', 'friday', 'white', 'today'] as const).filter((name) => classes[name]),
      date: civilDateAt(date),
    };
  };
  const lead = first.getDay();
  const cells = Array.from({ length: Math.ceil((lead + days.length) / 7) * 7 }, (_, at) =>
    cellOn(localDay(first, at - lead)),
  );

  // The list includes the first day of the next month.
  const events = showToday
    ? comingUp(now, today, reckoning, EVERY_EVENT, daysBetween(today.day, last) + 1).map((event) =>
        eventView(event, i18n, reckoning),
      )
    : upcomingEvents(first, reckoning, days.length, EVERY_EVENT)
        .filter(({ id }) => id !== 'jumuah')
        .map((event) => datedEventView(event, i18n, reckoning));

  return {
    title: i18n.t('hijri.monthYear', i18n.hijriParts(first, reckoning)),
    range: monthRange(first, last, i18n),
    weekdays: cells
      .slice(0, 7)
      .map(({ date }) => i18n.dateWith(new Date(`${date}T12:00`), { weekday: 'short' })),
    cells,
    today: {
      title: i18n.hijri(today.hijri, reckoning),
      gregorian: i18n.dateWith(today.day, LONG_DATE),
    },
    showToday,
    eventsLabel: i18n.t(showToday ? 'calendar.upcoming' : 'calendar.thisMonth'),
    events,
    note: methodNote(adjustDaysOf(reckoning), i18n),
    offset,
    canGoBack: offset > -CALENDAR_MONTH_LIMIT,
    canGoOn: offset < CALENDAR_MONTH_LIMIT,
    sighting: moonSightingLine(adjustDaysOf(reckoning), i18n),
  };
}

/** The coming events. Once jumuah is over, the next one is a week away. */
function comingUp(
  now: Date,
  { day, jumuahEnds }: CalendarToday,
  reckoning: Reckoning,
  count: number,
  days = 60,
): HijriEvent[] {
  if (!jumuahEnds || now < jumuahEnds) return upcomingEvents(day, reckoning, days, count);
  const events = upcomingEvents(day, reckoning, days, EVERY_EVENT).filter(({ id }) => id !== 'jumuah');
  if (days >= 7) {
    const date = localDay(day, 7);
    const hijri = hijriOf(date, reckoning);
    const later = events.findIndex(({ inDays }) => inDays >= 7);
    const jumuah: HijriEvent = { id: 'jumuah', date, end: date, hijri, inDays: 7, underway: false };
    events.splice(later < 0 ? events.length : later, 0, jumuah);
  }
  return events.slice(0, count);
}

function jumuahEnd(now: Date, settings: Settings): Date | null {
  try {
    const sessions = jumuahSessions(computePrayerContext(now, toCalcSettings(settings)), settings);
    return new Date(Math.max(...sessions.map(({ prayer }) => Number(prayer))) + AFTER_JUMUAH_MS);
  } catch {
    return null; // without prayer times, today's jumuah stays on the list until midnight
  }
}

function eventName(event: HijriEvent, i18n: I18n, reckoning: Reckoning): string {
  return i18n.t(`event.${event.id}`, { month: i18n.hijriParts(event.date, reckoning).month });
}

function eventDates({ date, end }: HijriEvent, i18n: I18n, reckoning: Reckoning) {
  const from = i18n.hijriParts(date, reckoning);
  const dayMonth = i18n.t('hijri.dayMonth', from);
  if (sameDay(date, end)) return { hijri: dayMonth, date: i18n.dateWith(date, SHORT_DATE) };
  const to = i18n.hijriParts(end, reckoning);
  return {
    hijri: i18n.t('event.span', {
      from: from.month === to.month ? from.day : dayMonth,
      to: i18n.t('hijri.dayMonth', to),
    }),
    date: i18n.t('event.span', { from: i18n.dateWith(date, MONTH_DAY), to: i18n.dateWith(end, MONTH_DAY) }),
  };
}

function monthRange(first: Date, last: Date, i18n: I18n): string {
  const to = i18n.dateWith(last, { month: 'short', year: 'numeric' });
  if (first.getMonth() === last.getMonth()) return to;
  return i18n.t('event.span', { from: i18n.dateWith(first, { month: 'short' }), to });
}

function methodNote(adjustDays: number, i18n: I18n): string {
  if (adjustDays === 0) return i18n.t('calendar.method');
  const days = i18n.count('day', Math.abs(adjustDays));
  return i18n.t('calendar.methodAdjusted', {
    days: i18n.t('calendar.adjustDays', { sign: adjustDays > 0 ? '+' : '−', days }),
  });
}
