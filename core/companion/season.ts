import type { Settings } from '@/core/document/document';
import type { EidOccasion } from '@/core/document/masjid-terms';
import { type EidAnnouncement, type EidSession, eidGoingIndex } from '@/core/document/masjid-times';
import { eidOf } from '@/core/masjid/eid';
import { withEffectiveMasjid } from '@/core/masjid/in-force';
import { jumuahSessions, masjidTimeOn } from '@/core/masjid/jumuah';
import { addDays, type CivilDate, toLocalDate, weekdayOf } from '@/core/prayer/civil-date';
import type { PrayerContext } from '@/core/prayer/context';
import { type FastReason, fastReason, isFeast, localDay } from '@/core/prayer/hijri';
import { hijriOn, ramadanDayOf, todayAt } from './ramadan';

const MINUTE_MS = 60_000;
const EID_HOLD_MINUTES = 120;
const JUMUAH_HOLD_MINUTES = 120;
const IFTAR_HOLD_MINUTES = 60;
/** The Friday card stays until this long after the last prayer. */
const JUMUAH_STAYS_MINUTES = 30;
/** An announced Eid farther than this from the calendar's is a mistake. */
const EID_CONFIRMED_SPAN_DAYS = 3;
const FRIDAY = 5;

const EIDS = {
  fitr: { season: 'eidFitr', month: 10, day: 1 },
  adha: { season: 'eidAdha', month: 12, day: 10 },
} as const;

export type EidDay = {
  season: 'eidFitr' | 'eidAdha';
  occasion: EidOccasion;
  year: number;
  /** The masjid announced it. */
  confirmed: boolean;
};
export type EidSessionChoice = { sessions: readonly EidSession[]; going: EidSession | null };

/** The seasonal card, and whether it is to stay in front because its moment is near. */
export type SeasonState = { hold: boolean } & (
  | { which: null | 'jumuah' | 'ramadan' }
  | { which: 'season'; season: EidDay['season'] | 'arafah' | 'dhulHijjah' }
  | { which: 'season'; season: 'fasting'; fast: { day: Date; reason: FastReason } }
);

/** The Eid of a day: the one that the masjid announced, or the calendar's where it announced no other day. */
export function eidOn(now: Date, settings: Settings): EidDay | null {
  const today = todayAt(now, settings);
  const { announced } = eidOf(withEffectiveMasjid(settings, now).masjid);
  const believed = announced && isNearCalendar(announced, settings) ? announced : null;
  if (believed?.day === today) {
    const { occasion, year } = believed;
    return { season: EIDS[occasion].season, occasion, year, confirmed: true };
  }
  const occasion = (['fitr', 'adha'] as const).find((eid) => isEid(today, eid, settings));
  const { year } = hijriOn(today, settings.hijriAdjustDays);
  if (!occasion || (believed?.occasion === occasion && believed.year === year)) return null;
  return { season: EIDS[occasion].season, occasion, year, confirmed: false };
}

/** Whether nobody fasts today, by the calendar or by what the masjid announced. */
export const feastOn = (now: Date, settings: Settings): boolean =>
  isFeast(hijriOn(todayAt(now, settings), settings.hijriAdjustDays)) || eidOn(now, settings) !== null;

/** The sessions for an Eid, unless the masjid's are those of another one. */
export function eidSessionsOn(
  { occasion, year }: Pick<EidDay, 'occasion' | 'year'>,
  settings: Settings,
  now: Date,
): EidSessionChoice {
  const eid = eidOf(withEffectiveMasjid(settings, now).masjid);
  const { announced, sessions } = eid;
  if (announced && (announced.occasion !== occasion || announced.year !== year)) {
    return { sessions: [], going: null };
  }
  return { sessions, going: sessions[eidGoingIndex(eid) ?? -1] ?? null };
}

/** The minute at which the user prays today's Eid. */
export function eidPrayerOn(now: Date, settings: Settings): number | null {
  const eid = eidOn(now, settings);
  return eid && (eidSessionsOn(eid, settings, now).going?.prayer ?? null);
}

/** The seasonal card of this moment. The first rule that applies decides. */
export function seasonal(context: PrayerContext, settings: Settings): SeasonState {
  const { at, today } = context;
  const adjust = settings.hijriAdjustDays;
  const date = todayAt(at, settings);
  const hijri = hijriOn(date, adjust);
  const evening = at >= today.maghrib;
  const daytime = at >= today.fajr && !evening;
  const friday = daytime && weekdayOf(date) === FRIDAY;
  const isWithin = (minutes: number, moment: Date) =>
    at < moment && Number(at) >= Number(moment) - minutes * MINUTE_MS;

  const eid = daytime ? eidOn(at, settings) : null;
  if (eid) {
    const minute = eidSessionsOn(eid, settings, at).going?.prayer;
    const inForce = withEffectiveMasjid(settings, at);
    const hold = minute !== undefined && isWithin(EID_HOLD_MINUTES, masjidTimeOn(date, minute, inForce));
    return { which: 'season', season: eid.season, hold };
  }
  if (friday) {
    const sessions = jumuahSessions(context, settings);
    const [{ khutbah, prayer }] = sessions;
    const over = Number(sessions[sessions.length - 1].prayer) + JUMUAH_STAYS_MINUTES * MINUTE_MS;
    if (Number(at) < over) return { which: 'jumuah', hold: isWithin(JUMUAH_HOLD_MINUTES, khutbah ?? prayer) };
  }
  if (daytime && hijri.month === 12 && hijri.day === 9)
    return { which: 'season', season: 'arafah', hold: false };
  if (ramadanDayOf(date, adjust))
    return { which: 'ramadan', hold: isWithin(IFTAR_HOLD_MINUTES, today.maghrib) };
  if (evening && ramadanDayOf(addDays(date, 1), adjust)) return { which: 'ramadan', hold: false };
  if (daytime && hijri.month === 12 && hijri.day <= 8) {
    return { which: 'season', season: 'dhulHijjah', hold: false };
  }
  if (friday) return { which: 'jumuah', hold: false };
  if (daytime) return { which: null, hold: false };

  const day = localDay(toLocalDate(date), evening ? 1 : 0);
  const reason = fastReason(day, adjust, settings.fastingReminders);
  return reason
    ? { which: 'season', season: 'fasting', hold: false, fast: { day, reason } }
    : { which: null, hold: false };
}

function isNearCalendar({ occasion, year, day }: NonNullable<EidAnnouncement>, settings: Settings): boolean {
  if (!day) return false;
  for (let days = -EID_CONFIRMED_SPAN_DAYS; days <= EID_CONFIRMED_SPAN_DAYS; days += 1) {
    const date = addDays(day, days);
    if (isEid(date, occasion, settings) && hijriOn(date, settings.hijriAdjustDays).year === year) return true;
  }
  return false;
}

function isEid(date: CivilDate, occasion: EidOccasion, { hijriAdjustDays }: Settings): boolean {
  const { month, day } = hijriOn(date, hijriAdjustDays);
  return month === EIDS[occasion].month && day === EIDS[occasion].day;
}
