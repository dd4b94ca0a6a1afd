import { clamp } from '@/core/numbers';
import { SURAHS } from '@/core/quran/surahs';
import type { AyahRef, Portion } from '@/core/quran/units';
import type { I18n } from '@/core/text/i18n';
import type { PlayerState, RepeatSetting } from './state';

// What the player repeats: an ayah, a page, a surah or a range.

export const isRepeating = ({ what, range }: RepeatSetting) =>
  what !== 'off' && (what !== 'range' || range !== null);

const ayahsOf = (surah: number) => SURAHS[surah - 1]?.ayahs ?? 1;
const within = (surah: number, ayah: number) => clamp(ayah, 1, ayahsOf(surah));

/** Suggests a range: the reader's ayah and the two after it. */
export function rangeFrom(surah: number, cursor: number): Portion {
  const from = within(surah, cursor);
  return { surah, from, to: within(surah, from + 2) };
}

/** Moves one end of a range, and the other end with it where they would cross. */
export const withFrom = (range: Portion, from: number): Portion => ({
  ...range,
  from,
  to: Math.max(from, range.to),
});
export const withTo = (range: Portion, to: number): Portion => ({
  ...range,
  to,
  from: Math.min(to, range.from),
});

/** Suggests a repeat to a user who wants to repeat an ayah. */
export const repeatOfAyah = (repeat: RepeatSetting): RepeatSetting =>
  repeat.what === 'off' ? { ...repeat, what: 'ayah', count: repeat.count || 3, range: null } : repeat;

/**
 * Returns what to play after a new choice: a place, the paused player, or nothing. `isHere` means that the choice is
 * for this surah, even while another one plays.
 */
export function repeatStart(
  repeat: RepeatSetting,
  player: Pick<PlayerState, 'status' | 'surah'>,
  surah: number,
  cursor: number,
  isHere = false,
): AyahRef | 'resume' | null {
  if (!isRepeating(repeat)) return null;
  if (repeat.what === 'range' && repeat.range) return { surah: repeat.range.surah, ayah: repeat.range.from };
  const isSame = player.surah === surah;
  if ((player.status === 'playing' || player.status === 'loading') && (isSame || !isHere)) return null;
  return player.status === 'paused' && isSame ? 'resume' : { surah, ayah: within(surah, cursor) };
}

export function repeatSaid(repeat: RepeatSetting, { t, number }: I18n): string {
  const { what, range, count } = repeat;
  if (what === 'off' || !isRepeating(repeat)) return t('player.repeat.toast.off');
  const times = count
    ? t('player.repeat.toast.times', { n: number(count) })
    : t('player.repeat.toast.endless');
  const ends = range && { from: number(range.from), to: number(range.to) };
  return t(`player.repeat.toast.${what}`, { times, ...ends });
}
