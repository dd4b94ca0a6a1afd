import type { Settings } from '@/core/document/document';
import { type IqamahRule, jumuahSessionStart } from '@/core/document/masjid-times';
import { toCalcSettings } from '@/core/document/updaters';
import {
  iqamahRuleOn,
  listedAdhanOn,
  masjidMarked,
  masjidTodayActive,
  masjidZone,
  withEffectiveMasjid,
} from '@/core/masjid/in-force';
import {
  addDays,
  type CivilDate,
  deviceZoneEpoch,
  placeDateAt,
  weekdayOf,
  zoneInstant,
} from '@/core/prayer/civil-date';
import { type PrayerEventKey, validityWindow } from '@/core/prayer/context';
import { dayEvents, ifCalculable, type PrayerDay } from '@/core/prayer/day';
import { FARD, type FardPrayer, type PerPrayer } from '@/core/prayer/terms';

/** A congregation at the masjid: the iqamah of a prayer, or a Friday session in the place of dhuhr's. */
export type IqamahEvent = {
  /** The second and third Friday sessions have their number behind it. */
  key: PrayerEventKey | `${PrayerEventKey}:${number}`;
  prayer: FardPrayer;
  /** When the prayer begins. */
  start: Date;
  at: Date;
  jumuah: boolean;
  /** The place of a Friday session in the masjid's list. */
  session?: number;
};

/** A fixed iqamah that falls before its prayer begins or after it ends, with that end. */
export type IqamahOutside = { prayer: FardPrayer; at: Date; edgeAt: Date } & (
  | { side: 'before'; edge: FardPrayer }
  | { side: 'after'; edge: PrayerEnd }
);
export type PrayerEnd = 'sunrise' | 'asr' | 'maghrib' | 'isha' | 'end';

const MINUTE_MS = 60_000;
const FRIDAY = 5;
/** A listed adhan farther than this from the calculated one is taken for a mistake. */
const LISTED_ADHAN_SPAN_MS = 90 * MINUTE_MS;

/** The iqamahs between two instants, both included. Throws `CalcError` when a day can't be calculated. */
export const iqamahEvents = (from: Date, to: Date, settings: Settings): IqamahEvent[] =>
  iqamahsAround(from, to, settings)
    .filter(({ at }) => at >= from && at <= to)
    .sort((a, b) => Number(a.at) - Number(b.at));

/** The iqamah of the prayer that begins at `start`. */
export const iqamahOf = (prayer: FardPrayer, start: Date, settings: Settings): IqamahEvent | null =>
  iqamahsAround(start, start, settings).find(
    (event) => event.prayer === prayer && Number(event.start) === Number(start) && event.at >= start,
  ) ?? null;

/** Those of all days that can have a prayer in that time: isha's may fall after midnight, and fajr begin before it. */
function iqamahsAround(from: Date, to: Date, settings: Settings): IqamahEvent[] {
  const zone = settings.location.zone ?? '';
  const last = placeDateAt(to, zone);
  const events: IqamahEvent[] = [];
  for (let date = addDays(placeDateAt(from, zone), -1); date <= last; date = addDays(date, 1)) {
    events.push(...iqamahsOn(date, settings, from));
  }
  return events.concat(ifCalculable(() => iqamahsOn(addDays(last, 1), settings, from)) ?? []);
}

/** The fixed iqamahs of a date that can't be prayed at; `typed` are rules to try in the place of the stored ones. */
export function iqamahOutside(
  settings: Settings,
  date: CivilDate,
  typed: Partial<PerPrayer<IqamahRule>> = {},
): IqamahOutside[] {
  const calc = toCalcSettings(settings);
  const today = dayEvents(date, calc);
  const tomorrow = dayEvents(addDays(date, 1), calc);
  return FARD.flatMap((prayer): IqamahOutside[] => {
    const rule = typed[prayer] ?? iqamahRuleOn(settings, prayer, date);
    if (rule.mode !== 'at' || (prayer === 'dhuhr' && hasJumuah(settings, date))) return [];
    const { start, end } = validityWindow(prayer, today, tomorrow, calc);
    const at = zoneInstant(date, rule.minutes, masjidZone(settings));
    if (at < start) return [{ prayer, at, side: 'before', edge: prayer, edgeAt: start }];
    return at < end ? [] : [{ prayer, at, side: 'after', edge: endName(prayer, end, today), edgeAt: end }];
  });
}

const known = new WeakMap<Settings, Map<string, IqamahEvent[]>>();

/** The screens ask for the same few days again each minute, so they are kept for as long as the settings stand. */
function iqamahsOn(date: CivilDate, settings: Settings, now: Date): IqamahEvent[] {
  const days = known.get(settings) ?? new Map<string, IqamahEvent[]>();
  known.set(settings, days);
  const key = `${date} ${deviceZoneEpoch()} ${masjidTodayActive(settings, now)?.id ?? ''}`;
  const events = days.get(key) ?? congregations(date, withEffectiveMasjid(settings, now));
  days.set(key, events);
  return events;
}

function congregations(date: CivilDate, settings: Settings): IqamahEvent[] {
  const calc = toCalcSettings(settings);
  const today = dayEvents(date, calc);
  const tomorrow = dayEvents(addDays(date, 1), calc);
  return FARD.flatMap((prayer): IqamahEvent[] => {
    const { start, end } = validityWindow(prayer, today, tomorrow, calc);
    const key: PrayerEventKey = `${date}:${prayer}`;
    if (prayer === 'dhuhr' && hasJumuah(settings, date)) {
      return settings.friday.sessions.map((times, session) => ({
        key: session === 0 ? key : `${key}:${session + 1}`,
        prayer,
        start,
        at: zoneInstant(date, jumuahSessionStart(times), masjidZone(settings)),
        jumuah: true,
        session,
      }));
    }
    const at = iqamahAt(prayer, date, start, settings);
    return at && at >= start && at < end ? [{ key, prayer, start, at, jumuah: false }] : [];
  });
}

const hasJumuah = ({ friday }: Settings, date: CivilDate) =>
  weekdayOf(date) === FRIDAY && friday.sessions.length > 0;

function iqamahAt(prayer: FardPrayer, date: CivilDate, start: Date, settings: Settings): Date | null {
  const { mode, minutes } = iqamahRuleOn(settings, prayer, date);
  const zone = masjidZone(settings);
  if (mode === 'off') return null;
  if (mode === 'at') return zoneInstant(date, minutes, zone);

  const minute = masjidMarked(settings, prayer) ? null : listedAdhanOn(settings.masjid, prayer, date);
  const listed = minute === null ? start : zoneInstant(date, minute, zone);
  const near = Math.abs(Number(listed) - Number(start)) <= LISTED_ADHAN_SPAN_MS;
  return new Date(Number(near ? listed : start) + minutes * MINUTE_MS);
}

/** What ends a prayer's time, where that is the beginning of the next event of the day. */
function endName(prayer: FardPrayer, end: Date, today: PrayerDay): PrayerEnd {
  const next = ({ fajr: 'sunrise', dhuhr: 'asr', asr: 'maghrib', maghrib: 'isha', isha: null } as const)[
    prayer
  ];
  return next && Number(today[next]) === Number(end) ? next : 'end';
}
