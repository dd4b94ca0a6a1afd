import { isActive, type PlayerState } from '@/core/player/state';
import { type AyahRef, pageOf } from '@/core/quran/units';
import { sameAyah } from './params';
import type { ReaderState } from './reader';

/**
 * How the reader goes with the recitation: `along` with it, or `free` to do so once it sounds in what is read. A user
 * who goes elsewhere stays there: they have `left` it and can go back to it, or were `apart` from it all the time.
 */
export type FollowState = 'along' | 'free' | 'left' | 'apart';

/** The ayah that the player stands at. */
export const playerAyah = (player: PlayerState): AyahRef | null =>
  isActive(player) && player.surah > 0 && player.ayah > 0 ? player : null;

export const playingAyah = (player: PlayerState) => (player.status === 'playing' ? playerAyah(player) : null);

/** After a step by the user, which may have led away from the recitation. */
export function followStateAfterMove(state: FollowState, elsewhere: boolean): FollowState {
  const along = state === 'along';
  if (elsewhere) return along || state === 'left' ? 'left' : 'apart';
  return along ? state : 'free';
}

type Reading = Pick<ReaderState, 'place' | 'mode' | 'followState' | 'anchor'> & {
  /** The pages in sight. */
  shown: readonly number[];
  /** The surah that was asked for while another one sounds, or 0. */
  awaitedSurah: number;
  /** No other screen covers the reader. */
  focused: boolean;
};

/** What changes in the reader when the player has come to another ayah or has stopped. A `place` is gone along to. */
export function followUpdate(reading: Reading, player: PlayerState): Partial<ReaderState> {
  const { place: here, mode, anchor, shown, focused } = reading;
  const playing = playingAyah(player);
  const followState = nextFollowState(reading, player, playing);
  if (!playing || followState !== 'along' || !focused) return { followState };

  const place = { surah: playing.surah, ayah: playing.ayah };
  const page = pageOf(place.surah, place.ayah);
  return {
    followState,
    place,
    cursor: place,
    ...(mode === 'page' && !shown.includes(page) && { page }),
    ...(mode === 'verse' && place.surah !== here.surah && { anchor: { ayah: place.ayah, n: anchor.n + 1 } }),
  };
}

function nextFollowState(
  { followState, place, awaitedSurah }: Reading,
  player: PlayerState,
  playing: AyahRef | null,
): FollowState {
  // After an end the next surah may still be on its way.
  if (!playing) return isActive(player) || player.status === 'ended' ? followState : 'free';
  if (playing.surah === awaitedSurah || sameAyah(playing, place)) return 'along';
  if (followState === 'free') return playing.surah === place.surah ? 'along' : 'apart';
  return followState;
}
