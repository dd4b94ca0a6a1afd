import type { Settings } from '@/core/document/document';
import { hasMasjid, noMasjid } from '@/core/document/masjid';
import type { EidOccasion } from '@/core/document/masjid-terms';
import { type EidSession, type EidVenue, eidGoingIndex } from '@/core/document/masjid-times';
import { toCalcSettings } from '@/core/document/updaters';
import { masjidTimeOn } from '@/core/masjid/day';
import { directionsToAddress, directionsUrl } from '@/core/masjid/directions';
import { pointOf } from '@/core/masjid/directory';
import { eidOf } from '@/core/masjid/eid';
import { effectiveMasjid, masjidZone, withEffectiveMasjid } from '@/core/masjid/in-force';
import { chooseEidSession } from '@/core/masjid/marks';
import { MINUTE_MS } from '@/core/numbers';
import { addDays, type CivilDate, todayAt, toLocalDate } from '@/core/prayer/civil-date';
import { dayEvents, tryCalculate } from '@/core/prayer/day';
import type { GeoPoint } from '@/core/prayer/geo';
import { minutesLabel, SHORT_DATE } from '@/core/text/date-forms';
import type { I18n } from '@/core/text/i18n';
import { appendCity } from '@/core/text/zone-times';
import { dayAhead } from './ramadan';
import { type EidDay, eidOn, eidSessionsOn } from './season';

// A masjid's Eid, from a few weeks before it until its last prayer is over.

/** How many days ahead an Eid shows on the home, and on a masjid's own page. */
const EID_SHEET_DAYS = 3;
export const EID_PAGE_DAYS = 45;
const EID_AFTER_MS = 30 * MINUTE_MS;

/** `probe` is an instant on that day: now for today, noon for others. */
export type EidAhead = { day: CivilDate; eid: EidDay; probe: Date };
export type EidSessionRow = { index: number; time: string; label: string; going: boolean; venue: string };
export type EidPlaceView = { line: string; address: string; notes: string; point: GeoPoint | null };

export type MasjidEidView = {
  heading: string;
  title: string;
  status: string;
  /** The masjid announced the day. */
  confirmed: boolean;
  ahead: EidAhead | null;
  /** The masjid is the one for today, not the user's own. */
  forToday: boolean;
  sessions: EidSessionRow[];
  /** Where the chosen prayer is held, when that is not the masjid. */
  place: EidPlaceView | null;
  ask: string;
  none: string;
};

/** The days that a masjid can announce for an Eid. */
export type EidDayChoicesView = {
  occasion: EidOccasion;
  year: number;
  expected: CivilDate;
  days: CivilDate[];
};

export const eidName = ({ occasion }: Pick<EidDay, 'occasion'>, { t }: I18n): string =>
  t(occasion === 'fitr' ? 'event.eidFitr' : 'event.eidAdha');

/** The first Eid within so many days. */
export function eidAhead(now: Date, settings: Settings, days = EID_SHEET_DAYS): EidAhead | null {
  for (let ahead = 0; ahead <= days; ahead += 1) {
    const { day, probe } = dayAhead(now, settings, ahead);
    const eid = eidOn(probe, settings);
    if (eid) return { day, eid, probe };
  }
  return null;
}

/** The Eid prayers of the masjid in force. Null if no Eid is near and no prayer is known. */
export function masjidEidView(
  settings: Settings,
  name: string,
  now: Date,
  i18n: I18n,
  days = EID_PAGE_DAYS,
): MasjidEidView | null {
  const { t } = i18n;
  const ahead = eidAhead(now, settings, days);
  const probe = ahead?.probe ?? now;
  const inForce = effectiveMasjid(settings, probe);
  const block = eidOf(inForce.masjid);
  const { sessions, going } = ahead ? eidSessionsOn(ahead.eid, settings, probe) : standingSessions(block);
  if (!ahead && sessions.length === 0) return null;

  const masjid = name || t('eid.yourMasjid');
  const eid = ahead && { name: eidName(ahead.eid, i18n), date: i18n.date(toLocalDate(ahead.day)) };
  const chosen = block.going !== null && going;
  const timeOf = ({ prayer }: EidSession) =>
    appendCity(i18n, minutesLabel(i18n, prayer), masjidZone(settings, inForce.masjid), probe);
  const ask = chosen ? t('eid.chosen', { time: timeOf(chosen) }) : t('eid.ask');
  return {
    heading: eid?.name ?? t('eid.prayers'),
    title: eid ? t('eid.title', eid) : '',
    status: ahead ? t(ahead.eid.confirmed ? 'eid.confirmed' : 'eid.expected', { masjid }) : '',
    confirmed: ahead?.eid.confirmed ?? false,
    ahead,
    forToday: inForce.today !== null,
    sessions: sessions.map((session, index) => ({
      index,
      time: timeOf(session),
      label: session.label,
      going: session === going,
      venue: session.venue ? venueName(session.venue) : '',
    })),
    place: going?.venue ? placeView(going.venue, i18n) : null,
    ask: sessions.length > 1 ? ask : '',
    none: sessions.length === 0 ? t('eid.none', { masjid }) : '',
  };
}

/** The Eid on the home, from a few days ahead until its prayers are over, for users who can pray it at their masjid. */
export function eidSheetView(now: Date, settings: Settings, i18n: I18n): MasjidEidView | null {
  const ahead = eidAhead(now, settings);
  if (!ahead) return null;
  const { name, today, away } = effectiveMasjid(settings, ahead.probe);
  if (!today && (away !== null || !hasMasjid(settings))) return null;
  const ends = ahead.day === todayAt(now, settings) ? eidEnds(ahead, settings) : null;
  return ends && now >= ends ? null : masjidEidView(settings, name, now, i18n, EID_SHEET_DAYS);
}

/** The days to choose from, by the calendar alone: what the masjid has announced so far doesn't move them. */
export function eidDayChoices(now: Date, settings: Settings): EidDayChoicesView | null {
  const silent = { ...settings, masjid: noMasjid(), masjidToday: null };
  const ahead = eidAhead(now, silent, EID_PAGE_DAYS);
  if (!ahead) return null;
  const { day: expected, eid } = ahead;
  const days = [-1, 0, 1].map((apart) => addDays(expected, apart));
  return { occasion: eid.occasion, year: eid.year, expected, days };
}

export const eidDayLabel = (day: CivilDate, i18n: I18n) => i18n.dateWith(toLocalDate(day), SHORT_DATE);

export function eidPlaceLine(venue: EidVenue, { t }: I18n): string {
  const { outdoor } = venue;
  const key = outdoor === null ? 'eid.place' : outdoor ? 'eid.place.outdoor' : 'eid.place.indoor';
  return t(key, { venue: venueName(venue) });
}

/** The name of a place, or its address if it has none. */
export const venueName = ({ name, address }: EidVenue) => name || address;

export function eidSessionName(sessions: readonly EidSession[], index: number, i18n: I18n): string {
  if (sessions.length <= 1) return i18n.t('season.eidPrayer');
  const { label } = sessions[index];
  const nth = index + 1;
  return label
    ? i18n.t('eid.session.labelled', { label })
    : i18n.t('eid.session', { nth: `${i18n.number(nth)}${i18n.ordinal(nth)}` });
}

/** Chooses the session that the user goes to, at today's masjid or at their own. */
export function chooseEidSessionIn(settings: Settings, forToday: boolean, index: number): Settings {
  const { masjidToday } = settings;
  if (!forToday || !masjidToday?.masjid) return chooseEidSession(settings, index);
  const masjid = chooseEidSession({ ...settings, masjid: masjidToday.masjid }, index).masjid;
  return masjid === masjidToday.masjid ? settings : { ...settings, masjidToday: { ...masjidToday, masjid } };
}

/** Leads to the point if it is known, else to the address. Null without either. */
export const eidDirectionsUrl = ({ point, address }: EidPlaceView, platform: string): string | null =>
  point ? directionsUrl(point, platform) : directionsToAddress(address, platform);

const placeView = (venue: EidVenue, i18n: I18n): EidPlaceView => ({
  line: eidPlaceLine(venue, i18n),
  address: venue.address,
  notes: venue.notes,
  point: pointOf(venue),
});

/** Sessions that the masjid gives for every Eid. */
function standingSessions(block: ReturnType<typeof eidOf>) {
  if (block.announced) return { sessions: [], going: null };
  return { sessions: block.sessions, going: block.sessions[eidGoingIndex(block) ?? -1] ?? null };
}

/** When an Eid's last prayer is over; at dhuhr where the masjid gives none. */
function eidEnds({ day, eid, probe }: EidAhead, settings: Settings): Date | null {
  const last = eidSessionsOn(eid, settings, probe).sessions.at(-1);
  if (!last) return tryCalculate(() => dayEvents(day, toCalcSettings(settings)).dhuhr);
  const prayer = masjidTimeOn(day, last.prayer, withEffectiveMasjid(settings, probe));
  return new Date(Number(prayer) + EID_AFTER_MS);
}
