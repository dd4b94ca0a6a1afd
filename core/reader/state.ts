import type { ReadMode } from '@/core/document/terms';
import type { AyahRef } from '@/core/quran/units';

/** What the reader shows. Screens draw from it; only the `Reader` changes it. */
export type ReaderState = {
  /** The ayah that is read: it names the surah that is shown and is stored as the reading place. */
  place: AyahRef;
  /** The mushaf page that is shown; the first one of a spread or the second. */
  page: number;
  mode: ReadMode;
  /** The chosen ayah. */
  cursor: AyahRef;
  /** The `noteKey` of the ayah whose sheet is open, or "". */
  selected: string;
  /**
   * Where the last jump started. At first the stored reading place, if the reader opened somewhere else, or where the
   * last jump of the reader before it started.
   */
  before: AyahRef | null;
  followState: FollowState;
  anchor: Anchor;
  sheet: ReaderSheet | null;
  /** Opened from elsewhere in the app to look something up: the stored reading place stays. */
  visit: boolean;
  barsShown: boolean;
  /** A page is enlarged. The bars hide until it is whole again. */
  zoomed: boolean;
};

/**
 * How the reader follows the recitation.
 * - `along`: follows it.
 * - `free`: starts to follow when the recitation is in the shown surah.
 * - `left`: the user jumped away from it and can go back.
 * - `apart`: the user never followed it.
 */
export type FollowState = 'along' | 'free' | 'left' | 'apart';

/** The list of verses starts again at `ayah` whenever `n` changes. */
export type Anchor = { ayah: number; n: number };

export type ReaderSheet =
  | ({ kind: 'ayah' | 'meaning' | 'note' | 'share' } & AyahRef)
  | { kind: 'text' | 'goto' }
  | { kind: 'addTo' | 'newList' | 'chooseList'; surah: number; from: number; to: number };
