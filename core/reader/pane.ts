import type { ReadingPlace } from '@/core/document/reading';
import type { PlayerState } from '@/core/player/state';
import type { ReaderParams } from './params';

/** The params for a reader beside the surah list. If the surah is playing, it opens at the playing ayah. */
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
