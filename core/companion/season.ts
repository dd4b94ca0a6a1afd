import type { Settings } from '@/core/document/document';
import type { EidOccasion } from '@/core/document/masjid-terms';
import { type EidSession, eidGoingIndex } from '@/core/document/masjid-times';
import { masjidTimeOn } from '@/core/masjid/day';
import { eidOf } from '@/core/masjid/eid';
import { withEffectiveMasjid } from '@/core/masjid/in-force';
import { jumuahSessions } from '@/core/masjid/jumuah';
import { announcedEid, eidOccasion, reckoningOf } from '@/core/masjid/reckoning';
import { MINUTE_MS } from '@/core/numbers';
import { addDays, FRIDAY, todayAt, toLocalDate, weekdayOf } from '@/core/prayer/civil-date';
import type { PrayerContext } from '@/core/prayer/context';
import { type FastReason, fastReason, localDay } from '@/core/prayer/hijri';
import { dayAhead, hijriOn, ramadanDayOf } from './ramadan';

// Decides which season it is: an Eid, Friday, Ramadan, the days of Dhu al-Hijjah or a recommended fast.

const EID_HOLD_MINUTES = 120;
const JUMUAH_HOLD_MINUTES = 120;
const IFTAR_HOLD_MINUTES = 60;
/** The Friday card stays until this long after the last prayer. */
const JUMUAH_STAYS_MINUTES = 30;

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

/** The Eid that today is, if any. */
export function eidOn(now: Date, settings: Settings): EidDay | null {
  const today = todayAt(now, settings);
  const hijri = hijriOn(today, reckoningOf(settings));
  const occasion = eidOccasion(hijri);
  if (!occasion) return null;
  const { masjid } = withEffectiveMasjid(settings, now);
  const confirmed = announcedEid(masjid, settings.hijriAdjustDays)?.day === today;
  return { season: occasion === 'fitr' ? 'eidFitr' : 'eidAdha', occasion, year: hijri.year, confirmed };
}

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

/** The seasonal card of this moment. The first rule that applies decides. An Eid begins with its eve. */
export function seasonal(context: PrayerContext, settings: Settings): SeasonState {
  const { at, today } = context;
  const reckoning = reckoningOf(settings);
  const date = todayAt(at, settings);
  const hijri = hijriOn(date, reckoning);
  const evening = at >= today.maghrib;
  const daytime = at >= today.fajr && !evening;
  const friday = daytime && weekdayOf(date) === FRIDAY;
  const isWithin = (minutes: number, moment: Date) =>
    at < moment && Number(at) >= Number(moment) - minutes * MINUTE_MS;

  const { day: eidDay, probe } = dayAhead(at, settings, evening ? 1 : 0);
  const eid = eidOn(probe, settings);
  if (eid) {
    const minute = eidSessionsOn(eid, settings, probe).going?.prayer;
    const inForce = withEffectiveMasjid(settings, probe);
    const hold = minute !== undefined && isWithin(EID_HOLD_MINUTES, masjidTimeOn(eidDay, minute, inForce));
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
  if (ramadanDayOf(date, reckoning))
    return { which: 'ramadan', hold: isWithin(IFTAR_HOLD_MINUTES, today.maghrib) };
  if (evening && ramadanDayOf(addDays(date, 1), reckoning)) return { which: 'ramadan', hold: false };
  if (daytime && hijri.month === 12 && hijri.day <= 8) {
    return { which: 'season', season: 'dhulHijjah', hold: false };
  }
  if (friday) return { which: 'jumuah', hold: false };
  if (daytime) return { which: null, hold: false };

  const day = localDay(toLocalDate(date), evening ? 1 : 0);
  const reason = fastReason(day, reckoning, settings.fastingReminders);
  return reason
    ? { which: 'season', season: 'fasting', hold: false, fast: { day, reason } }
    : { which: null, hold: false };
}
