import type { ReadingPlace } from '@/core/document/reading';
import type { PlayerState } from '@/core/player/state';

/** What the reader is opened from; anything else counts as reading. */
export type ReaderOrigin =
  'reading' | 'playlist' | 'ayah-of-day' | 'kahf' | 'ramadan' | 'hifz' | 'listening' | 'saved';

/** The reader's address: all texts, as a link carries them. */
export type ReaderParams = {
  /** The surah's number. */
  n: string;
  ayah?: string;
  /** "1" starts the recitation there. */
  play?: string;
  from?: ReaderOrigin;
  mode?: 'page' | 'verse';
  /** Opened again by the Quran tab, which kept the place. */
  keep?: string;
  /** "1" for a look that doesn't move the reading place. */
  visit?: string;
};

/** Where a reader beside the surah list opens: at the ayah that is being recited, when that is its surah. */
export function paneOpensAt(
  params: ReaderParams,
  player: PlayerState,
  resume: ReadingPlace | null,
): ReaderParams {
  const follows = player.status === 'playing' && player.surah > 0 && params.play !== '1' && !params.keep;
  if (!follows || String(player.surah) !== params.n) return params;

  const ayah = Math.max(1, player.ayah);
  const there = { ...params, ayah: String(ayah) };
  if (player.queue) return { ...there, from: 'playlist' };
  const atResume = resume?.surah === player.surah && resume.ayah === ayah;
  return atResume ? there : { ...there, visit: '1' };
}
