import type { Settings } from '@/core/document/document';
import { type IqamahRule, jumuahSessionPrayer, jumuahSessionStart } from '@/core/document/masjid-times';
import { toCalcSettings } from '@/core/document/updaters';
import { MINUTE_MS } from '@/core/numbers';
import {
  addDays,
  type CivilDate,
  deviceZoneEpoch,
  FRIDAY,
  todayAt,
  weekdayOf,
} from '@/core/prayer/civil-date';
import { type PrayerEventKey, type ValidityWindow, validityWindow } from '@/core/prayer/context';
import { dayEvents, type PrayerDay, tryCalculate } from '@/core/prayer/day';
import { FARD, type FardPrayer, type PerPrayer } from '@/core/prayer/terms';
import { earliestStart, masjidDateAt, masjidPrayers, masjidTimeOn, masjidWindows } from './day';
import {
  iqamahRuleOn,
  listedAdhanOn,
  masjidMarked,
  masjidZone,
  withEffectiveMasjid,
  withMasjidOn,
} from './in-force';

/** A congregation at the masjid: the iqamah of a prayer, or a Friday session in the place of dhuhr's. */
export type IqamahEvent = {
  /** The second and third Friday sessions have their number behind it. */
  key: PrayerEventKey | `${PrayerEventKey}:${number}`;
  prayer: FardPrayer;
  /** When the prayer begins there. */
  start: Date;
  /** When people are to be there: for the khutbah of a Friday session, where its time is known. */
  at: Date;
  prayedAt: Date;
  /** The time zone of the masjid's clock. */
  zone: string;
  jumuah: boolean;
  /** The place of a Friday session in the masjid's list. */
  session?: number;
};

/**
 * `inTime`: the user can pray with it. A masjid elsewhere may pray before the user's own prayer begins, or after it
 * has ended.
 */
export type IqamahOfPrayer = IqamahEvent & { inTime: boolean };

/** A fixed iqamah that can't be meant for its prayer: it falls before that begins or after it ends. */
export type IqamahOutside = { prayer: FardPrayer; at: Date; zone: string; edgeAt: Date } & (
  | { side: 'before'; edge: FardPrayer }
  | { side: 'after'; edge: PrayerEnd }
);
type PrayerEnd = 'sunrise' | 'asr' | 'maghrib' | 'isha' | 'end';

/** A listed adhan farther than this from the calculated one is taken for a mistake. */
const LISTED_ADHAN_SPAN_MS = 90 * MINUTE_MS;

/** The iqamahs between two instants, both included. Throws `CalcError` when a day can't be calculated. */
export function iqamahEvents(from: Date, to: Date, settings: Settings): IqamahEvent[] {
  const inForce = withEffectiveMasjid(settings, from);
  const last = masjidDateAt(to, inForce);
  const events: IqamahEvent[] = [];
  // Isha's may fall after midnight, and fajr begin before it.
  for (let date = addDays(masjidDateAt(from, inForce), -1); date <= last; date = addDays(date, 1)) {
    events.push(...iqamahsOn(date, settings));
  }
  return events
    .concat(tryCalculate(() => iqamahsOn(addDays(last, 1), settings)) ?? [])
    .filter(({ at }) => at >= from && at <= to)
    .sort((a, b) => Number(a.at) - Number(b.at));
}

/** The iqamah of the user's prayer that begins at `start`: the one of the same date at the masjid. */
export function iqamahOf(prayer: FardPrayer, start: Date, settings: Settings): IqamahOfPrayer | null {
  return tryCalculate(() => {
    const calc = toCalcSettings(settings);
    const around = todayAt(start, calc);
    const date = [0, -1, 1]
      .map((days) => addDays(around, days))
      .find((day) => Number(dayEvents(day, calc)[prayer]) === Number(start));
    const event = date && iqamahOn(prayer, date, settings);
    if (!event) return null;
    const { end } = validityWindow(prayer, dayEvents(date, calc), dayEvents(addDays(date, 1), calc), calc);
    return { ...event, inTime: event.at >= start && event.at < end };
  });
}

/** The iqamah of a prayer on a date at the masjid. On a Friday the khutbah may be held before dhuhr begins. */
export const iqamahOn = (prayer: FardPrayer, date: CivilDate, settings: Settings): IqamahEvent | null =>
  iqamahsOn(date, settings).find((event) => event.prayer === prayer && event.prayedAt >= event.start) ?? null;

/** Whether the masjid gives an iqamah for a prayer on a date, even one at which it can't be prayed. */
export const iqamahIsSet = (prayer: FardPrayer, date: CivilDate, settings: Settings): boolean =>
  (prayer === 'dhuhr' && hasJumuah(settings, date)) || iqamahRuleOn(settings, prayer, date).mode !== 'off';

/** The fixed iqamahs of a date that can't be prayed at; `typed` are rules to try in the place of the stored ones. */
export function iqamahOutside(
  settings: Settings,
  date: CivilDate,
  typed: Partial<PerPrayer<IqamahRule>> = {},
): IqamahOutside[] {
  const today = masjidPrayers(date, settings);
  const windows = masjidWindows(date, settings);
  if (!today || !windows) return [];
  return FARD.flatMap((prayer): IqamahOutside[] => {
    const rule = typed[prayer] ?? iqamahRuleOn(settings, prayer, date);
    if (rule.mode !== 'at' || (prayer === 'dhuhr' && hasJumuah(settings, date))) return [];
    const { start, end } = windows[prayer];
    const iqamah = {
      prayer,
      at: iqamahInstant(prayer, date, rule.minutes, settings),
      zone: masjidZone(settings),
    };
    if (isTooEarly(prayer, iqamah.at, start, date, settings)) {
      return [{ ...iqamah, side: 'before', edge: prayer, edgeAt: start }];
    }
    if (iqamah.at < end) return [];
    return [{ ...iqamah, side: 'after', edge: endName(prayer, end, today), edgeAt: end }];
  });
}

const known = new WeakMap<Settings, Map<string, IqamahEvent[]>>();

/** Keeps the iqamahs of a day until the settings change: screens ask for the same few days every minute. */
function iqamahsOn(date: CivilDate, settings: Settings): IqamahEvent[] {
  const days = known.get(settings) ?? new Map<string, IqamahEvent[]>();
  known.set(settings, days);
  const key = `${date} ${deviceZoneEpoch()}`;
  const events = days.get(key) ?? congregations(date, withMasjidOn(settings, date));
  days.set(key, events);
  return events;
}

function congregations(date: CivilDate, settings: Settings): IqamahEvent[] {
  const zone = masjidZone(settings);
  const prayers = masjidPrayers(date, settings);
  const windows = masjidWindows(date, settings);
  return FARD.flatMap((prayer): IqamahEvent[] => {
    const key: PrayerEventKey = `${date}:${prayer}`;
    const start = prayers?.[prayer];
    // By the masjid's own timetable a prayer may begin earlier than by the user's.
    const startOf = (at: Date) => (start && start < at ? start : at);
    if (prayer === 'dhuhr' && hasJumuah(settings, date)) {
      return settings.friday.sessions.map((times, session) => {
        const at = masjidTimeOn(date, jumuahSessionStart(times), settings);
        const prayedAt = masjidTimeOn(date, jumuahSessionPrayer(times), settings);
        const order = session === 0 ? key : (`${key}:${session + 1}` as const);
        const begins = windows?.dhuhr.start ?? startOf(at);
        return { key: order, prayer, start: begins, at, prayedAt, zone, jumuah: true, session };
      });
    }
    const at = iqamahAt(prayer, date, settings, start, windows?.[prayer]);
    return at ? [{ key, prayer, start: startOf(at), at, prayedAt: at, zone, jumuah: false }] : [];
  });
}

const hasJumuah = ({ friday }: Settings, date: CivilDate) =>
  weekdayOf(date) === FRIDAY && friday.sessions.length > 0;

/** At a masjid where the user can pray, the iqamah must be within its prayer's time. Elsewhere any time is accepted. */
function iqamahAt(
  prayer: FardPrayer,
  date: CivilDate,
  settings: Settings,
  start?: Date,
  window?: ValidityWindow,
): Date | null {
  const { mode, minutes } = iqamahRuleOn(settings, prayer, date);
  const announced = announcedIqamah(prayer, date, settings);
  const counted = mode === 'after' && start ? new Date(Number(start) + minutes * MINUTE_MS) : null;
  if (!window) return announced ?? counted;
  const mistaken =
    announced && counted && Math.abs(Number(announced) - Number(counted)) > LISTED_ADHAN_SPAN_MS;
  const at = mistaken ? counted : (announced ?? counted);
  return at && at < window.end && !isTooEarly(prayer, at, window.start, date, settings) ? at : null;
}

/**
 * Whether `at` is before the prayer begins by any masjid's timetable. `start` is when it begins by the user's
 * settings.
 */
function isTooEarly(prayer: FardPrayer, at: Date, start: Date, date: CivilDate, settings: Settings): boolean {
  if (at >= start) return false;
  const earliest = earliestStart(prayer, date, settings);
  return earliest === null || at < earliest;
}

/** The iqamah that the masjid announces, even if it lies outside of the prayer's time. */
export function announcedIqamah(prayer: FardPrayer, date: CivilDate, settings: Settings): Date | null {
  const { mode, minutes } = iqamahRuleOn(settings, prayer, date);
  if (mode === 'at') return iqamahInstant(prayer, date, minutes, settings);
  const adhan = masjidMarked(settings, prayer) ? null : listedAdhanOn(settings.masjid, prayer, date);
  return mode === 'off' || adhan === null ? null : iqamahInstant(prayer, date, adhan + minutes, settings);
}

const NOON = 12 * 60;

/** In northern summers the iqamah of isha can be after midnight. */
const iqamahInstant = (prayer: FardPrayer, date: CivilDate, minute: number, settings: Settings) =>
  masjidTimeOn(prayer === 'isha' && minute < NOON ? addDays(date, 1) : date, minute, settings);

/** The event that ends a prayer's time, or "end" if no event does. */
function endName(prayer: FardPrayer, end: Date, today: PrayerDay): PrayerEnd {
  const next = ({ fajr: 'sunrise', dhuhr: 'asr', asr: 'maghrib', maghrib: 'isha', isha: null } as const)[
    prayer
  ];
  return next && Number(today[next]) === Number(end) ? next : 'end';
}
