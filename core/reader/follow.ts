import { isActive, type PlayerState } from '@/core/player/state';
import { type AyahRef, pageOf } from '@/core/quran/units';
import { sameAyah } from './params';
import type { FollowState, ReaderState } from './state';

// How the reader follows the recitation. `FollowState` lists the states.

/** The ayah that the player is at, playing or paused. */
export const playerAyah = (player: PlayerState): AyahRef | null =>
  isActive(player) && player.surah > 0 && player.ayah > 0 ? player : null;

export const playingAyah = (player: PlayerState) => (player.status === 'playing' ? playerAyah(player) : null);

/** The state after the user moved. `elsewhere`: the player is now at another place than the reader. */
export function followStateAfterMove(state: FollowState, elsewhere: boolean): FollowState {
  const along = state === 'along';
  if (elsewhere) return along || state === 'left' ? 'left' : 'apart';
  return along ? state : 'free';
}

type Reading = Pick<ReaderState, 'place' | 'mode' | 'followState' | 'anchor'> & {
  /** The pages on the screen. */
  shown: readonly number[];
  /** The surah that the user started while another one was playing, or 0. */
  awaitedSurah: number;
  /** No other screen covers the reader. */
  focused: boolean;
};

/**
 * What changes in the reader when the player reaches another ayah or stops. Contains a `place` if the reader moves
 * there.
 */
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
  // After a surah has ended, the next one may still be loading.
  if (!playing) return isActive(player) || player.status === 'ended' ? followState : 'free';
  if (playing.surah === awaitedSurah || sameAyah(playing, place)) return 'along';
  if (followState === 'free') return playing.surah === place.surah ? 'along' : 'apart';
  return followState;
}
