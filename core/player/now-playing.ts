import type { QuranPack } from '@/core/content/terms';
import { SURAHS } from '@/core/quran/surahs';
import type { I18n } from '@/core/text/i18n';
import type { PlayerState } from './state';
import { surahName } from './texts';

/** What the lock screen shows. */
export type NowPlayingInfo = {
  surah: number;
  name: string;
  arabic: string;
  title: string;
  artist: string;
  album: string;
  positionMs: number;
  durationMs: number;
  rate: number;
  playing: boolean;
  /** Whether the position moves with the clock. */
  advancing: boolean;
  loading: boolean;
  ended: boolean;
  /** Whether there is a surah, or a part of the playlist, to skip to. */
  hasPrevious: boolean;
  hasNext: boolean;
  previousName: string;
  nextName: string;
};

/** How far the shown position may be off before it is corrected. */
const DRIFT_MS = 1500;

type Voices = { heard: QuranPack; translation: QuranPack | null; rate: number };

export function nowPlayingInfo(
  player: PlayerState,
  { heard, translation, rate }: Voices,
  i18n: I18n,
): NowPlayingInfo | null {
  const { status, surah, ayah, queue, durationMs } = player;
  const about = SURAHS[surah - 1];
  // After an error it stays: without it a phone would end the app, which may play on once it is connected again.
  if (status === 'idle' || status === 'unavailable' || !about) return null;
  const { previousSurah = 0, nextSurah = 0 } = queue ?? { previousSurah: surah - 1, nextSurah: surah + 1 };
  const [previous, next] = [SURAHS[previousSurah - 1], SURAHS[nextSurah - 1]];
  const { t, number } = i18n;
  const place = { surah: surahName(surah), ayah: number(Math.max(ayah, 1)) };
  const inBetween = player.voice === 'translation' && heard.kind !== 'translation';
  const title = () => {
    if (queue) return t('player.dock.title.list', { ...place, playlist: queue.label });
    return ayah ? t('player.dock.title', { ...place, count: number(about.ayahs) }) : place.surah;
  };
  return {
    surah,
    name: about.name,
    arabic: about.arabic,
    title: title(),
    artist: ((inBetween && translation) || heard).voice,
    album: t('car.app'),
    positionMs: Math.round(durationMs ? Math.min(player.positionMs, durationMs) : player.positionMs),
    durationMs,
    rate,
    playing: status === 'playing' || status === 'loading',
    advancing: status === 'playing' && !player.gap && !player.prelude && !inBetween,
    loading: status === 'loading',
    ended: status === 'ended',
    hasPrevious: previous !== undefined,
    hasNext: next !== undefined,
    previousName: previous?.name ?? '',
    nextName: next?.name ?? '',
  };
}

/** Whether the lock screen needs an update. It moves the position by itself, `elapsedMs` since `last`. */
export function shouldPublish(
  last: NowPlayingInfo | null,
  next: NowPlayingInfo | null,
  elapsedMs: number,
): boolean {
  if (!last || !next) return last !== next;
  const { positionMs, ...rest } = next;
  if (Object.entries(rest).some(([field, value]) => last[field as keyof NowPlayingInfo] !== value))
    return true;
  const expected = last.positionMs + (last.advancing ? elapsedMs * last.rate : 0);
  return Math.abs(positionMs - expected) > DRIFT_MS;
}
