import type { Settings } from '@/core/document/document';
import type { MasjidSource, MasjidState } from '@/core/document/masjid';
import { createFriday } from '@/core/document/masjid-times';
import { HOUR_MS } from '@/core/numbers';
import { FARD } from '@/core/prayer/terms';
import { applyMasjidRecord, withMasjidFailure, withReadUnderTyped } from './apply';
import type { DirectoryMasjid } from './directory';
import { withDefaultRead, withTypedSite } from './follow';
import { masjidKey, masjidMaySend, masjidTodayActive, savedMasjidKey } from './in-force';
import type { MasjidLookupResult, MasjidRecord } from './record';
import { normalizeMasjidUrl, sameSite } from './web-address';
import { masjidSite } from './your-masjids';

// Reads the timetables of the followed masjids again from time to time.

/** A timetable is read again after this time. */
const MASJID_REFRESH_MS = 20 * HOUR_MS;
/** No address is asked twice within this time, whatever it answered. */
const MASJID_RETRY_MS = 2 * HOUR_MS;

/** One of the masjids that the settings hold. */
export type MasjidSyncTarget = { kind: 'default' } | { kind: 'today' } | { kind: 'saved'; key: string };

export type LookupSite = (url: string, settings: Settings, now: Date) => Promise<MasjidLookupResult>;
type Change = (settings: Settings) => Settings;

/** Keeps the timetables of all followed masjids fresh, one at a time. */
export function masjidSync(lookup: LookupSite) {
  let asked = false;
  const tries = new Map<string, number>();
  const isDue = ({ url, fetchedAt }: MasjidSource, now: Date, at = Date.parse(fetchedAt)) =>
    isPast(MASJID_RETRY_MS, tries.get(url), now) && isPast(MASJID_REFRESH_MS, at, now);

  function due(settings: Settings, now: Date): { target: MasjidSyncTarget; url: string } | null {
    const { source } = settings.masjid;
    // Reads the user's own masjid again at each start, however new its times are.
    if (source && masjidMaySend(settings) && isDue(source, now, asked ? undefined : Number.NaN)) {
      return { target: { kind: 'default' }, url: source.url };
    }
    const unread = unreadSite(settings);
    if (unread && isPast(MASJID_RETRY_MS, tries.get(unread), now)) {
      return { target: { kind: 'default' }, url: unread };
    }
    const today = masjidTodayActive(settings, now)?.masjid;
    if (today && mayRead(today) && isDue(today.source, now)) {
      return { target: { kind: 'today' }, url: today.source.url };
    }
    for (const saved of settings.savedMasjids) {
      if (!mayRead(saved.masjid) || !isDue(saved.masjid.source, now)) continue;
      return { target: { kind: 'saved', key: savedMasjidKey(saved) }, url: saved.masjid.source.url };
    }
    return null;
  }

  /**
   * Reads the next timetable that is due. Returns the change to make in the settings, which may be others by then, or
   * null.
   */
  async function tick(settings: Settings, now: Date): Promise<Change | null> {
    const next = due(settings, now);
    if (!next) return null;
    const { target, url } = next;
    if (target.kind === 'default') asked = true;
    tries.set(url, now.getTime());
    const result = await lookup(url, settings, now);
    if (result.ok) return (later) => withRecordOn(later, target, url, result.record, now);
    if (target.kind !== 'default') return null;
    return (later) =>
      later.masjid.source?.url === url ? withMasjidFailure(later, result.error, now) : later;
  }

  return { due, tick };
}

/** A time that is missing, unreadable or yet to come counts as long ago. */
const isPast = (span: number, at = Number.NaN, now: Date) => !(Math.abs(now.getTime() - at) < span);

/** The site of the user's own masjid, if it was never read: the masjid may have been chosen without a network. */
const unreadSite = (settings: Settings): string | null => {
  const { masjid } = settings;
  const isRead = masjid.source || masjid.removedSite || hasReadTimes(masjid);
  return !isRead && masjidMaySend(settings) ? masjidSite(masjid) : null;
};

/** Without a `source`, these are from a site that the user removed: settings from an older app lack `removedSite`. */
const hasReadTimes = ({ added, iqamah, marks }: MasjidState) =>
  !added && FARD.some((prayer) => iqamah[prayer].mode !== 'off' && !marks?.[prayer]);

const mayRead = (masjid: MasjidState): masjid is MasjidState & { source: MasjidSource } =>
  masjid.source !== null && masjid.added?.shared !== false;

/**
 * Applies the times that were read to the masjid that they were requested for. Answers can be slow: if that masjid is
 * gone, has another site or has newer times by now, the very same settings come back.
 */
export function withRecordOn(
  settings: Settings,
  target: MasjidSyncTarget,
  url: string,
  record: MasjidRecord,
  now: Date,
): Settings {
  const takes = ({ source }: MasjidState) =>
    source?.url === url && !isOlder(record.fetchedAt, source.fetchedAt, now);
  if (target.kind === 'default') {
    const { masjid, friday } = settings;
    if (unreadSite(settings) === url) {
      return withDefaultRead(settings, masjidKey(masjid, friday), { url, record }, now);
    }
    return takes(masjid) ? applyMasjidRecord(settings, url, record) : settings;
  }
  if (target.kind === 'today') {
    const today = settings.masjidToday;
    if (!today?.masjid || !takes(today.masjid)) return settings;
    const { masjid, friday = null } = today;
    const own = createFriday(friday?.masjid ?? today.name, friday?.sessions ?? []);
    const read = applyMasjidRecord({ ...settings, masjid, friday: own }, url, record);
    const { masjid: name, sessions } = read.friday;
    return {
      ...settings,
      masjidToday: {
        ...today,
        masjid: read.masjid,
        friday: record.jumuah.length > 0 ? { masjid: name, sessions } : friday,
      },
    };
  }
  const at = settings.savedMasjids.findIndex(
    (saved) => savedMasjidKey(saved) === target.key && takes(saved.masjid),
  );
  if (at < 0) return settings;
  const { masjid, friday, taraweeh, savedAt } = settings.savedMasjids[at];
  const own: Settings = { ...settings, masjid, friday, ramadan: { ...settings.ramadan, taraweeh } };
  const read = applyMasjidRecord(own, url, record);
  const saved = { masjid: read.masjid, friday: read.friday, taraweeh: read.ramadan.taraweeh, savedAt };
  return { ...settings, savedMasjids: settings.savedMasjids.with(at, saved) };
}

/** Whether newer times are there already. A date in the future doesn't count: some clock was wrong. */
const isOlder = (next: string, last: string, now: Date) =>
  Date.parse(next) < Date.parse(last) && Date.parse(last) <= now.getTime();

/** Reads the site whose address the user typed. `apply` follows it, in the settings as they are by then. */
export async function lookupMasjid(
  address: string,
  settings: Settings,
  now: Date,
  lookup: LookupSite,
  listed: (url: string) => Promise<DirectoryMasjid | null>,
) {
  const url = normalizeMasjidUrl(address);
  if (!url) return { ok: false as const, error: 'bad-url' };
  const result = await lookup(url, settings, now);
  if (!result.ok) return { ok: false as const, error: result.error };
  const { record } = result;
  const entry = await listed(url);
  return {
    ok: true as const,
    warnings: record.warnings,
    apply: (latest: Settings) => {
      const later = withTypedSite(latest, url, now, entry);
      if (later.masjid.added) return withReadUnderTyped(later, { url, record }, now);
      const { zone, ...masjid } = later.masjid;
      const { source, place } = masjid;
      // The zone of a masjid that was followed without a site belongs to that masjid, not to the new address.
      const isSameMasjid = source !== null || sameSite(place?.website, url);
      return applyMasjidRecord(isSameMasjid || !zone ? later : { ...later, masjid }, url, record);
    },
  };
}
