import type { Settings } from '@/core/document/document';
import { type MasjidState, type MasjidToday, noMasjid, type SavedMasjid } from '@/core/document/masjid';
import { MASJID_AWAY_KM, MASJID_HOME_KM, type MasjidPart } from '@/core/document/masjid-terms';
import { createFriday, type FridaySettings, type IqamahRule } from '@/core/document/masjid-times';
import { DAY_MS } from '@/core/numbers';
import { type CivilDate, todayAt, zoneKnown } from '@/core/prayer/civil-date';
import { distanceKm, type GeoPoint } from '@/core/prayer/geo';
import type { FardPrayer } from '@/core/prayer/terms';

// Whose times hold: those of the masjid for today, of the user's own, or none.

export type EffectiveMasjid = {
  name: string;
  masjid: MasjidState;
  friday: FridaySettings;
  /** Set when it is a masjid followed for today only. */
  today: MasjidToday | null;
  /** How many kilometres the user is from their own masjid, when that is too far to pray there. */
  away: number | null;
};

/** The masjid whose times hold at an instant: today's, or the user's own, or none while they are away from it. */
export const effectiveMasjid = (settings: Settings, now: Date): EffectiveMasjid =>
  effectiveMasjidOn(settings, todayAt(now, settings));

function effectiveMasjidOn(settings: Settings, date: CivilDate): EffectiveMasjid {
  const { masjid, friday } = settings;
  const today = masjidTodayOn(settings, date);
  if (today) {
    const name = today.friday?.masjid || today.name;
    const sessions = today.friday?.sessions ?? [];
    return {
      name,
      masjid: todayAsOwn(today, masjid),
      friday: createFriday(name, sessions),
      today,
      away: null,
    };
  }
  const away = masjidOutOfReach(settings);
  if (away === null) return { name: friday.masjid, masjid, friday, today: null, away };
  const { chimeMinutes, place } = masjid;
  const nothing = { ...noMasjid(), chimeMinutes, place };
  return { name: '', masjid: nothing, friday: createFriday('', []), today: null, away };
}

/** The settings with the masjid in force as the user's own. The same object if it already is. */
export const withEffectiveMasjid = (settings: Settings, now: Date): Settings =>
  withMasjidOn(settings, todayAt(now, settings));

/** The settings with the masjid whose times hold for the prayers of a date, even for an isha after midnight. */
export function withMasjidOn(settings: Settings, date: CivilDate): Settings {
  const { masjid, friday } = effectiveMasjidOn(settings, date);
  if (masjid === settings.masjid) return settings;
  // The taraweeh that is known is that of the user's own masjid.
  return { ...settings, masjid, friday, ramadan: { ...settings.ramadan, taraweeh: null } };
}

/** The settings as if the user's own masjid were always the one in force. */
export function asStored(settings: Settings): Settings {
  return settings.masjidToday || settings.followLocation
    ? { ...settings, masjidToday: null, followLocation: false }
    : settings;
}

export const masjidTodayActive = (settings: Settings, now: Date): MasjidToday | null =>
  masjidTodayOn(settings, todayAt(now, settings));

const masjidTodayOn = ({ masjidToday }: Settings, date: CivilDate) =>
  masjidToday && date <= masjidToday.until ? masjidToday : null;

/** The masjid that the user goes to today, or "". */
export const masjidName = (settings: Settings, now: Date): string =>
  masjidTodayActive(settings, now)?.name ?? settings.friday.masjid;

/** Today's masjid once the user's place has moved: back near their own, they no longer need it. */
export function masjidTodayAfterMove({ masjidToday, masjid }: Settings, place: GeoPoint): MasjidToday | null {
  const home = masjid.place && distanceKm(place, masjid.place) <= MASJID_HOME_KM;
  return home ? null : masjidToday;
}

/** Kilometres to the user's own masjid, when they travel and it is out of reach. */
export function masjidOutOfReach({ followLocation, masjid, location }: Settings): number | null {
  if (!followLocation || !masjid.place) return null;
  const km = distanceKm(location, masjid.place);
  return km > MASJID_AWAY_KM ? km : null;
}

/** The zone of the masjid's clock; "" is the phone's own. */
export function masjidZone(settings: Settings, masjid: Pick<MasjidState, 'zone'> = settings.masjid): string {
  return masjid.zone && zoneKnown(masjid.zone) ? masjid.zone : (settings.location.zone ?? '');
}

/** The latest dated change that has begun decides, else the prayer's own rule. */
export function iqamahRuleOn({ masjid }: Settings, prayer: FardPrayer, date: CivilDate): IqamahRule {
  const change = masjid.changes.findLast((row) => row.prayer === prayer && row.from <= date);
  return change?.rule ?? masjid.iqamah[prayer];
}

/** The adhan minute that the masjid itself lists for a date. */
export function listedAdhanOn(masjid: MasjidState, prayer: FardPrayer, date: CivilDate): number | null {
  const { listedAdhan } = masjid;
  if (!listedAdhan || date < listedAdhan.from) return null;
  const day = Math.round((Date.parse(date) - Date.parse(listedAdhan.from)) / DAY_MS);
  return listedAdhan.times[prayer]?.[day] ?? null;
}

/** Whether the user typed over a part of the timetable. */
export const masjidMarked = ({ masjid }: Settings, part: MasjidPart) => Boolean(masjid.marks?.[part]);

/** A masjid that the user added and keeps private is never sent anywhere, nor is its link. */
export const masjidMaySend = ({ masjid }: Settings) => masjid.added?.shared !== false;

export function addedMasjidStatus({ masjid: { added } }: Settings): 'private' | 'unsent' | 'review' | null {
  if (!added) return null;
  if (!added.shared) return 'private';
  return added.submission ? 'review' : 'unsent';
}

/** Identifies a masjid. */
export function masjidKey(masjid: MasjidState, friday: Pick<FridaySettings, 'masjid'>): string {
  const id = masjid.place?.id || masjid.unplaced?.id;
  if (id) return `id:${id}`;
  if (masjid.source) return `url:${masjid.source.url}`;
  return masjid.added ? `added:${masjid.added.at}` : `name:${friday.masjid}`;
}

export const savedMasjidKey = ({ masjid, friday }: SavedMasjid) => masjidKey(masjid, friday);

type MasjidTimesDoor = '/masjid' | { pathname: '/masjid-page'; params: { key: string } };

/** The screen on which the followed masjid's times are set. A masjid that the user added has its own. */
export const masjidTimesDoor = ({ masjid, friday }: Settings): MasjidTimesDoor =>
  masjid.added ? { pathname: '/masjid-page', params: { key: masjidKey(masjid, friday) } } : '/masjid';

/** Today's masjid in the form of the user's own, with the user's chime. */
function todayAsOwn(today: MasjidToday, { chimeMinutes }: MasjidState): MasjidState {
  const { iqamah, changes, source, eidPrayer, listedAdhan, eid, zone } = today.masjid ?? noMasjid();
  const { id, name, lat, lng, website } = today;
  return {
    iqamah,
    changes,
    source,
    chimeMinutes,
    eidPrayer,
    place: { id, name, lat, lng, website },
    ...(listedAdhan && { listedAdhan }),
    ...(eid && { eid }),
    ...((zone ?? today.zone) && { zone: zone ?? today.zone }),
  };
}
