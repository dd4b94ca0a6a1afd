import type { ReadingPlace } from '@/core/document/reading';
import type { ReadMode } from '@/core/document/terms';
import { type AyahRef, nearestAyah } from '@/core/quran/units';

// The params with which routes, links and the Quran tab open the reader.

const OTHER_ORIGINS = ['playlist', 'ayah-of-day', 'kahf', 'ramadan', 'hifz', 'listening', 'saved'] as const;

/** Where the reader was opened from. Anything unknown counts as "reading". */
export type ReaderOrigin = 'reading' | (typeof OTHER_ORIGINS)[number];

/** All values are text, as in a link. */
export type ReaderParams = {
  /** The surah's number. */
  n: string;
  ayah?: string;
  /** "1" starts the recitation there. */
  play?: string;
  from?: string;
  /** "page" or "verse", until the user chooses another mode. */
  mode?: string;
  /** "1": a visit, which leaves the stored reading place where it is. */
  visit?: string;
  /**
   * "1" or "late": the Quran tab moves the reader to the stored reading place. With "late" it may be the reader's own
   * write that comes back.
   */
  keep?: string;
};

export type ReaderPlace = AyahRef & { mode?: ReadMode };

export const paramsFor = (
  { surah, ayah, mode }: ReaderPlace,
  play = false,
  from?: ReaderOrigin,
): ReaderParams => ({
  n: String(surah),
  ayah: String(ayah),
  ...(mode && { mode }),
  ...(play && { play: '1' }),
  ...(from && { from }),
});

export const openedFrom = (from?: string): ReaderOrigin =>
  OTHER_ORIGINS.find((origin) => origin === from) ?? 'reading';

export const modeOf = ({ mode }: Pick<ReaderParams, 'mode'>): ReadMode | null =>
  mode === 'page' || mode === 'verse' ? mode : null;

export const sameAyah = (a: AyahRef | null | undefined, b: AyahRef | null | undefined) =>
  a?.surah === b?.surah && a?.ayah === b?.ayah;

/** The place to open. Without an ayah it is the stored reading place in that surah, or else the first ayah. */
export function fromParams({ n, ayah }: ReaderParams, resume: ReadingPlace | null = null): AyahRef {
  const surah = Number.parseInt(n, 10) || 1;
  const resumed = resume?.surah === surah ? resume.ayah : 1;
  return nearestAyah(surah, Number.parseInt(ayah ?? '', 10) || resumed);
}

/** Whether this is a visit: the reader was opened from another feature, and not at the stored reading place. */
export const opensAsVisit = (
  { from, visit }: Pick<ReaderParams, 'from' | 'visit'>,
  place: AyahRef,
  resume: ReadingPlace | null,
) => (openedFrom(from) !== 'reading' || visit === '1') && !(resume && sameAyah(place, resume));

/** The params with which another reader continues the visit. */
export const visitParams = ({ from }: Pick<ReaderParams, 'from'>): Pick<ReaderParams, 'from' | 'visit'> =>
  openedFrom(from) === 'reading' ? { visit: '1' } : { from };

/** Whether the player is away from `place`. Up to two ayahs ahead of it still counts as there. */
export const isPlayingElsewhere = (heard: AyahRef | null, place: AyahRef) =>
  heard !== null && (heard.surah !== place.surah || heard.ayah < place.ayah || heard.ayah > place.ayah + 2);

const LINK = /^velmo:\/\/\/?surah\/(\d+)\/?(?:\?([^#]*))?(?:#[\s\S]*)?$/;

/** The parameters of a link to an ayah, or null for any other text. Anyone can write a link. */
export function reciteLink(link: string): ReaderParams | null {
  const [, n, query = ''] = LINK.exec(link) ?? [];
  if (!n) return null;
  const params: ReaderParams = { n };
  for (const piece of query.split('&')) {
    const at = piece.indexOf('=');
    const name = piece.slice(0, Math.max(at, 0));
    if (name !== 'ayah' && name !== 'play' && name !== 'from') continue;
    try {
      params[name] = decodeURIComponent(piece.slice(at + 1).replaceAll('+', ' '));
    } catch {
      // Ignores a value that can't be decoded.
    }
  }
  return params;
}

// The phone may report the same link twice: as a new route and as a link. These keys are equal if two openings ask for
// the same.

/** "" if nothing is to be played. */
export const recitePlayAsk = ({ ayah = '', from = '', play }: ReaderParams) =>
  play === '1' ? `${ayah}|${from}` : '';

/** "" if something is to be played, or no ayah is named. */
export const openAyahAsk = ({ ayah, from = '', play }: ReaderParams) =>
  play !== '1' && ayah ? `${ayah}|${from}` : '';

const RECITE_ONCE_MS = 2000;
export type AskStamp = { key: string; at: number };

export const reciteIsNew = (last: AskStamp | null, key: string, now: number) =>
  last?.key !== key || now < last.at || now - last.at >= RECITE_ONCE_MS;
