import type { PlaylistPart } from '@/core/document/reading';
import { SURAHS } from '@/core/quran/surahs';
import type { I18n } from '@/core/text/i18n';
import { isWholeSurah, playlistAyahs } from './playlists';
import type { NextWait, PendingPlay, PlayerNotice } from './state';

export const surahName = (surah: number) => SURAHS[surah - 1]?.name ?? String(surah);

/** "Al-Ikhlas", "Al-Baqarah 255" or "Al-Baqarah 285–286". */
export function partLabel(part: PlaylistPart, { t, number }: I18n): string {
  const surah = surahName(part.surah);
  if (isWholeSurah(part)) return surah;
  const from = number(part.from);
  return part.to > part.from
    ? t('player.list.part.range', { surah, from, to: number(part.to) })
    : t('player.list.part.one', { surah, from });
}

export const playlistSize = (parts: readonly PlaylistPart[], { t, count }: I18n) =>
  t('player.listen.size', { parts: count('part', parts.length), ayahs: count('ayah', playlistAyahs(parts)) });

/** The text of a notice. Empty if the player's state already says it. */
export function noticeText({ kind, items }: PlayerNotice, i18n: I18n): string {
  const parts = items.map((part) => partLabel(part, i18n)).join(', ');
  switch (kind) {
    case 'repeat-finished':
      return i18n.t('player.notice.repeatFinished');
    case 'sleep-paused':
      return i18n.t('player.notice.sleepPaused');
    case 'sleep-stopped':
      return i18n.t('player.notice.sleepStopped');
    case 'queue-skipped':
      return i18n.t('player.notice.skipped', { parts });
    default:
      return '';
  }
}

/** Says why the next surah doesn't play yet. */
export const nextWaitText = (next: NextWait, i18n: I18n) =>
  next.queue
    ? (waitingText(next, i18n) ?? i18n.t('player.mini.loading'))
    : i18n.t(`quran.next.${next.why}`, { surah: surahName(next.from), next: surahName(next.surah) });

/** Says why a surah can't be played. Null while it is being downloaded. */
export const waitingText = ({ surah, why }: PendingPlay, { t }: I18n) =>
  why === 'coming' ? null : t(`glue.mini.getting.${why}`, { surah: surahName(surah) });

/** A length as m:ss, or h:mm:ss from an hour on, in plain digits. */
export function clock(ms: number): string {
  const seconds = Math.max(0, Math.round(ms / 1000));
  const two = (value: number) => String(value).padStart(2, '0');
  const minutes = Math.floor(seconds / 60);
  const rest = two(seconds % 60);
  return minutes < 60 ? `${minutes}:${rest}` : `${Math.floor(minutes / 60)}:${two(minutes % 60)}:${rest}`;
}
