import type { Settings } from '@/core/document/document';
import {
  hasMasjid,
  type MasjidPlace,
  type MasjidState,
  masjidAdded,
  masjidPlace,
  noMasjid,
  type SavedMasjid,
} from '@/core/document/masjid';
import { MASJID_NAME_MAX, type MasjidRelation, SAVED_MASJIDS_MAX } from '@/core/document/masjid-terms';
import {
  createFriday,
  type FridaySettings,
  type IqamahRule,
  iqamahRule,
  type JumuahSession,
  sanitizeJumuahSessions,
} from '@/core/document/masjid-times';
import { zoneNameOf } from '@/core/prayer/civil-date';
import { type PerPrayer, perPrayer } from '@/core/prayer/terms';
import { truncateName } from '@/core/text/truncate';
import { masjidKey, savedMasjidKey } from './in-force';
import { sameSite } from './web-address';

// The user follows one masjid at a time. The one they give up is saved whole, and comes back with everything that
// they typed when they choose it again.

/** A masjid of the directory, as it is chosen. Some have no known position. */
export type DirectoryChoice = {
  id: string;
  name: string;
  lat: number | null;
  lng: number | null;
  website: string | null;
  jumuah: JumuahSession[];
  zone?: string;
};

/** What the user has entered about a masjid that they add. */
export type MasjidAddDraft = {
  name: string;
  place: { lat: number; lng: number } | null;
  address: string;
  shared: boolean;
  link: string | null;
  iqamah: Partial<PerPrayer<IqamahRule>>;
  jumuah: JumuahSession[];
  facilities: string;
  phone: string;
  relation: MasjidRelation | null;
  email: string;
};

/** Saves the user's masjid, in the place of what was saved under the same key. */
export function withSavedDefault(settings: Settings, at: Date): Settings {
  if (!hasMasjid(settings)) return settings;
  const { masjid, friday, ramadan } = settings;
  const entry = { masjid, friday, taraweeh: ramadan.taraweeh, savedAt: at.toISOString() };
  const others = withoutSavedMasjid(settings, savedMasjidKey(entry)).savedMasjids;
  return { ...settings, savedMasjids: [...others, entry].slice(-SAVED_MASJIDS_MAX) };
}

export function withDefaultFromSaved(settings: Settings, key: string, at: Date): Settings {
  const chosen = settings.savedMasjids.find((saved) => savedMasjidKey(saved) === key);
  return chosen ? withSavedAsDefault(settings, chosen, at) : settings;
}

export function withoutSavedMasjid(settings: Settings, key: string): Settings {
  const savedMasjids = settings.savedMasjids.filter((saved) => savedMasjidKey(saved) !== key);
  return savedMasjids.length === settings.savedMasjids.length ? settings : { ...settings, savedMasjids };
}

/** Whether a masjid is that entry of the directory. One followed by its web address is known by its website. */
export function isDirectoryMasjid(
  masjid: MasjidState,
  friday: Pick<FridaySettings, 'masjid'>,
  entry: Pick<DirectoryChoice, 'id' | 'website'>,
): boolean {
  if (masjidKey(masjid, friday) === `id:${entry.id}`) return true;
  const onlyAddress = !masjid.place && !masjid.unplaced && !masjid.added;
  return onlyAddress && sameSite(masjid.source?.url ?? masjid.removedSite, entry.website);
}

type Listed = Pick<DirectoryChoice, 'id' | 'name' | 'lat' | 'lng' | 'website' | 'zone'>;

/** A masjid of the directory before anything is known of its times. */
export const masjidListed = (entry: Listed): MasjidState => asListed(noMasjid(), entry);

export function withDirectoryDefault(settings: Settings, choice: DirectoryChoice, at: Date): Settings {
  const { masjid, friday } = settings;
  if (isDirectoryMasjid(masjid, friday, choice)) {
    return {
      ...settings,
      friday: { ...friday, masjid: nameOf(choice) },
      masjid: asListed(masjid, choice),
      masjidToday: null,
    };
  }
  const saved = settings.savedMasjids.find((row) => isDirectoryMasjid(row.masjid, row.friday, choice));
  if (saved) {
    const back = withSavedAsDefault(settings, saved, at);
    return { ...back, masjid: asListed(back.masjid, choice) };
  }
  return withNewDefault(
    settings,
    createFriday(nameOf(choice), sanitizeJumuahSessions({ sessions: choice.jumuah })),
    masjidListed(choice),
    at,
  );
}

export function withAddedMasjid(settings: Settings, form: MasjidAddDraft, at: Date): Settings {
  const name = truncateName(form.name, MASJID_NAME_MAX);
  const website = form.link && /^https?:\/\//i.test(form.link) ? form.link : null;
  return withNewDefault(
    settings,
    createFriday(name, sanitizeJumuahSessions({ sessions: form.jumuah })),
    {
      ...noMasjid(),
      iqamah: perPrayer((prayer) => iqamahRule(form.iqamah[prayer])),
      place: masjidPlace({ ...form.place, id: null, name, website }),
      added: masjidAdded({ ...form, at: at.toISOString() }) ?? undefined,
    },
    at,
  );
}

export const withNoMasjid = (settings: Settings, at: Date) =>
  withNewDefault(settings, createFriday('', []), noMasjid(), at);

/** Returns a change that brings back the masjid of these settings later. The chime stays as it is by then. */
export function masjidUndo({ masjid, friday, masjidToday, savedMasjids, ramadan }: Settings) {
  return (current: Settings): Settings => ({
    ...current,
    friday,
    masjidToday,
    savedMasjids,
    masjid: { ...masjid, chimeMinutes: current.masjid.chimeMinutes },
    ramadan: { ...current.ramadan, taraweeh: ramadan.taraweeh },
  });
}

/** Remembers the id that the directory gave to the masjid that was sent. */
export function withMasjidSubmission(settings: Settings, submission: string): Settings {
  const { masjid } = settings;
  if (!masjid.added?.shared || masjid.added.submission === submission) return settings;
  return { ...settings, masjid: { ...masjid, added: { ...masjid.added, submission } } };
}

function withNewDefault(settings: Settings, friday: FridaySettings, masjid: MasjidState, at: Date): Settings {
  const { chimeMinutes } = settings.masjid;
  return {
    ...withSavedDefault(settings, at),
    friday,
    masjid: { ...masjid, chimeMinutes },
    masjidToday: null,
    // Typed without a masjid, the time is for the first one that the user follows.
    ramadan: hasMasjid(settings) ? { ...settings.ramadan, taraweeh: null } : settings.ramadan,
  };
}

function withSavedAsDefault(settings: Settings, chosen: SavedMasjid, at: Date): Settings {
  const { friday, masjid, taraweeh } = chosen;
  const next = withNewDefault(settings, friday, masjid, at);
  return {
    ...withoutSavedMasjid(next, savedMasjidKey(chosen)),
    ramadan: { ...settings.ramadan, taraweeh },
  };
}

const nameOf = ({ name }: DirectoryChoice) => truncateName(name, MASJID_NAME_MAX);

/**
 * The masjid with its position from the directory, and with its time zone unless that was known already. Its site is
 * read again, also if the user had removed the address before they chose it anew.
 */
function asListed(chosen: MasjidState, entry: Listed): MasjidState {
  const { added: _, unplaced: __, removedSite: ___, ...masjid } = chosen;
  const place: MasjidPlace | null = masjidPlace(entry);
  const zone = masjid.zone || zoneNameOf(entry.zone);
  return {
    ...masjid,
    place,
    ...(!place && { unplaced: { id: entry.id, website: entry.website } }),
    ...(zone && { zone }),
  };
}
