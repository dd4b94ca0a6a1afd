import type { Settings } from '@/core/document/document';
import type { MasjidToday } from '@/core/document/masjid';
import { createFriday, type JumuahSession } from '@/core/document/masjid-times';
import { todayAt } from '@/core/prayer/civil-date';
import { applyMasjidRecord, withReadUnderTyped } from './apply';
import type { DirectoryMasjid } from './directory';
import { masjidKey, savedMasjidKey } from './in-force';
import type { MasjidRecord } from './record';
import {
  type DirectoryChoice,
  masjidListed,
  withDefaultFromSaved,
  withDirectoryDefault,
  withNoMasjid,
} from './saved';
import { sameSite } from './web-address';
import { type MasjidTimes, masjidSite } from './your-masjids';

// Changes which masjid the user follows, and applies the times read from its site.

const JUMUAH_LISTED_MAX = 3;

const sessionsOf = ({ jumuah }: DirectoryMasjid): JumuahSession[] =>
  jumuah
    .slice(0, JUMUAH_LISTED_MAX)
    .sort((a, b) => a - b)
    .map((prayer) => ({ khutbah: null, prayer, label: '' }));

/** A masjid of the directory, to be made the user's own. */
export const directoryChoice = (entry: DirectoryMasjid): DirectoryChoice => ({
  ...entry,
  jumuah: sessionsOf(entry),
});

/** Follows a masjid of the directory until the end of the day. Its times are read later. */
export function withDirectoryToday(settings: Settings, entry: DirectoryMasjid, now: Date): Settings {
  const { place, zone } = masjidListed(entry);
  if (!place) return settings;
  const sessions = sessionsOf(entry);
  const masjidToday: MasjidToday = {
    ...place,
    id: entry.id,
    masjid: null,
    until: todayAt(now, settings),
    friday: sessions.length > 0 ? { masjid: place.name, sessions } : null,
    ...(zone && { zone }),
  };
  return { ...settings, masjidToday };
}

/**
 * Follows a saved masjid until the end of the day. Its position can come from its `entry` in the directory. Without
 * one, the settings stay as they are.
 */
export function withSavedToday(
  settings: Settings,
  key: string,
  now: Date,
  entry: DirectoryMasjid | null = null,
): Settings {
  const saved = settings.savedMasjids.find((each) => savedMasjidKey(each) === key);
  const place = saved?.masjid.place ?? (entry && masjidListed(entry).place);
  if (!saved || !place) return settings;
  const { masjid, friday } = saved;
  const { name, lat, lng, website } = place;
  const masjidToday: MasjidToday = {
    id: masjid.place?.id || key,
    name: friday.masjid || name,
    lat,
    lng,
    website,
    masjid,
    until: todayAt(now, settings),
    friday: { masjid: friday.masjid, sessions: friday.sessions },
  };
  return { ...settings, masjidToday };
}

/** The times read from a masjid's site. */
export type MasjidRead = { url: string; record: MasjidRecord };

/** The times of a masjid that the user doesn't follow, from its site. */
export function timesOf(
  entry: DirectoryMasjid,
  { url, record }: MasjidRead,
  settings: Settings,
): MasjidTimes {
  const unread = { ...settings, masjid: masjidListed(entry), friday: createFriday(entry.name, []) };
  return applyMasjidRecord(unread, url, record);
}

/** Applies the times that were read to today's masjid, if that is still `entry`. */
export function withTodayRead(settings: Settings, entry: DirectoryMasjid, read: MasjidRead): Settings {
  const { masjidToday } = settings;
  if (masjidToday?.id !== entry.id) return settings;
  const { masjid, friday } = timesOf(entry, read, settings);
  const { sessions } = friday;
  return {
    ...settings,
    masjidToday: {
      ...masjidToday,
      masjid,
      friday: sessions.length > 0 ? { masjid: masjidToday.name, sessions } : masjidToday.friday,
    },
  };
}

/** Applies the times that were read to the user's own masjid, if it still has this key. */
export function withDefaultRead(settings: Settings, key: string, read: MasjidRead, at: Date): Settings {
  const { masjid, friday } = settings;
  if (masjidKey(masjid, friday) !== key) return settings;
  return masjid.added
    ? withReadUnderTyped(settings, read, at)
    : applyMasjidRecord(settings, read.url, read.record);
}

/**
 * Makes the masjid behind a pasted address the user's own. One that they followed before comes back as it was.
 * `entry` is the masjid in the directory, if it is listed.
 */
export function withLinkedDefault(
  settings: Settings,
  { url, record }: MasjidRead,
  now: Date,
  entry: DirectoryMasjid | null = null,
): Settings {
  const again = withSiteFollowedAgain(settings, url, now);
  const next =
    entry && !again?.masjid.added
      ? withDirectoryDefault(settings, directoryChoice(entry), now)
      : (again ?? withNoMasjid(settings, now));
  return applyMasjidRecord({ ...next, masjidToday: null }, url, record);
}

/**
 * Follows the masjid whose address the user typed in the settings: one that they followed before, or another one of the
 * directory (`entry`). Any other address counts as a page of the masjid that they follow already.
 */
export function withTypedSite(
  settings: Settings,
  url: string,
  now: Date,
  entry: DirectoryMasjid | null,
): Settings {
  const again = withSiteFollowedAgain(settings, url, now);
  if (again) return again;
  const { added, place, unplaced, source, removedSite } = settings.masjid;
  // A masjid that the user added is still there without its address.
  const hasOther = place?.id || unplaced?.id || source || (!added && removedSite);
  return entry && hasOther ? withDirectoryDefault(settings, directoryChoice(entry), now) : settings;
}

/** Makes the masjid of a site the user's own, as it was when they last followed it. Null if they never did. */
function withSiteFollowedAgain(settings: Settings, url: string, now: Date): Settings | null {
  const isIts = ({ masjid }: Pick<MasjidTimes, 'masjid'>) =>
    sameSite(masjid.source?.url ?? masjid.removedSite, url) ||
    (!masjid.added && sameSite(masjidSite(masjid), url));
  if (isIts(settings)) return settings;
  const saved = settings.savedMasjids.find(isIts);
  return saved ? withDefaultFromSaved(settings, savedMasjidKey(saved), now) : null;
}
