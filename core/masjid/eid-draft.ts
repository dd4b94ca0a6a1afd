import type { Settings } from '@/core/document/document';
import {
  EID_NOTES_MAX,
  EID_SESSIONS_MAX,
  EID_VENUE_NAME_MAX,
  MASJID_ADDRESS_MAX,
} from '@/core/document/masjid-terms';
import type { EidSession, EidVenue } from '@/core/document/masjid-times';
import type { CivilDate } from '@/core/prayer/civil-date';
import { eidOf } from './eid';

/** The Eid prayers while they are being edited. */
export type EidDraft = {
  /** In the order shown; `venue` is null for the masjid itself. */
  prayers: readonly { at: number; venue: EidVenue | null }[];
  /** Until the user says where, each prayer keeps its own place. */
  whereEdited: boolean;
  elsewhere: boolean;
  venue: Pick<EidVenue, 'name' | 'address' | 'outdoor' | 'notes'>;
  /** Null while the masjid has announced none. */
  day: CivilDate | null;
};

export function eidDraft({ masjid }: Settings): EidDraft {
  const { sessions, announced } = eidOf(masjid);
  const {
    name = '',
    address = '',
    outdoor = null,
    notes = '',
  } = sessions.find(({ venue }) => venue)?.venue ?? {};
  return {
    prayers: sessions.map(({ prayer, venue }) => ({ at: prayer, venue })),
    whereEdited: false,
    elsewhere: sessions.some(({ venue }) => venue !== null),
    venue: { name, address, outdoor, notes },
    day: announced?.day ?? null,
  };
}

/** Whether the prayers are held in different places. */
export const eidDraftMixed = ({ whereEdited, prayers }: EidDraft) =>
  !whereEdited && new Set(prayers.map(({ venue }) => JSON.stringify(venue))).size > 1;

/** The sessions to store. Null if they are held elsewhere and the place is missing. */
export function eidDraftSessions(draft: EidDraft, stored: readonly EidSession[]): EidSession[] | null {
  const typed = typedVenue(draft);
  if (draft.whereEdited && draft.elsewhere && !typed) return null;
  return draft.prayers
    .filter(({ at }, index) => draft.prayers.findIndex((other) => other.at === at) === index)
    .sort((a, b) => a.at - b.at)
    .slice(0, EID_SESSIONS_MAX)
    .map(({ at, venue }) => {
      const before = stored.find(({ prayer }) => prayer === at);
      return {
        prayer: at,
        takbirat: before?.takbirat ?? null,
        label: before?.label ?? '',
        venue: draft.whereEdited ? withKnownPoint(typed, before?.venue ?? null) : venue,
      };
    });
}

function typedVenue({ elsewhere, venue }: EidDraft): EidVenue | null {
  const name = venue.name.trim().slice(0, EID_VENUE_NAME_MAX);
  const address = venue.address.trim().slice(0, MASJID_ADDRESS_MAX);
  if (!elsewhere || !(name || address)) return null;
  const notes = venue.notes.trim().slice(0, EID_NOTES_MAX);
  return { name, address, lat: null, lng: null, outdoor: venue.outdoor, notes };
}

/** Keeps the position of a place whose name and address are as before. */
const withKnownPoint = (typed: EidVenue | null, before: EidVenue | null) =>
  typed && before?.name === typed.name && before.address === typed.address
    ? { ...typed, lat: before.lat, lng: before.lng }
    : typed;

const FIRST_PRAYER = 8 * 60;
const BETWEEN_PRAYERS = 90;
const LATEST_PRAYER = 24 * 60 - 5;

/** When one more prayer would begin. */
export const nextEidTime = (times: readonly number[]) =>
  times.length === 0 ? FIRST_PRAYER : Math.min(LATEST_PRAYER, Math.max(...times) + BETWEEN_PRAYERS);
