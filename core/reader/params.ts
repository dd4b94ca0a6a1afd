import type { ReadingPlace } from '@/core/document/reading';
import type { ReadMode } from '@/core/document/terms';
import { type AyahRef, nearestAyah } from '@/core/quran/units';

// How the reader is asked to open: by a route, by the Quran tab beside it, or by a link.

const OTHER_ORIGINS = ['playlist', 'ayah-of-day', 'kahf', 'ramadan', 'hifz', 'listening', 'saved'] as const;

/** What the reader is opened from; anything else counts as reading. */
export type ReaderOrigin = 'reading' | (typeof OTHER_ORIGINS)[number];

/** The reader's address: all texts, as a link carries them. */
export type ReaderParams = {
  /** The surah's number. */
  n: string;
  ayah?: string;
  /** "1" starts the recitation there. */
  play?: string;
  from?: string;
  /** Read in this way until the user chooses another. */
  mode?: string;
  /** "1" for a look that doesn't move the reading place. */
  visit?: string;
  /** "1" or "late": opened again by the Quran tab, at the reading place. */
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

/** Without an ayah, a surah opens where reading stands in it. */
export function fromParams({ n, ayah }: ReaderParams, resume: ReadingPlace | null = null): AyahRef {
  const surah = Number.parseInt(n, 10) || 1;
  const resumed = resume?.surah === surah ? resume.ayah : 1;
  return nearestAyah(surah, Number.parseInt(ayah ?? '', 10) || resumed);
}

/** A visit leaves the reading place alone: the reader was opened from elsewhere, away from where reading stands. */
export const opensAsVisit = (
  { from, visit }: Pick<ReaderParams, 'from' | 'visit'>,
  place: AyahRef,
  resume: ReadingPlace | null,
) => (openedFrom(from) !== 'reading' || visit === '1') && !(resume && sameAyah(place, resume));

/** What carries a visit over to another opening. */
export const visitParams = ({ from }: Pick<ReaderParams, 'from'>): Pick<ReaderParams, 'from' | 'visit'> =>
  openedFrom(from) === 'reading' ? { visit: '1' } : { from };

/** Whether what is heard is elsewhere than a place that somebody goes to: then the reader doesn't follow it by itself. */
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
      // A value that can't be read is as good as none.
    }
  }
  return params;
}

// The phone may tell the same link twice: once as a new route, once as a link. These tell whether two openings ask for
// the same.

/** "" when nothing is to be played. */
export const recitePlayAsk = ({ ayah = '', from = '', play }: ReaderParams) =>
  play === '1' ? `${ayah}|${from}` : '';

/** "" when something is to be played, or no ayah is named. */
export const openAyahAsk = ({ ayah, from = '', play }: ReaderParams) =>
  play !== '1' && ayah ? `${ayah}|${from}` : '';

const RECITE_ONCE_MS = 2000;
export type AskStamp = { key: string; at: number };

export const reciteIsNew = (last: AskStamp | null, key: string, now: number) =>
  last?.key !== key || now < last.at || now - last.at >= RECITE_ONCE_MS;
