import type { PackProgress } from '@/core/content/pack-downloads';
import { packFileName } from '@/core/content/packs';
import type { QuranPack } from '@/core/content/terms';
import { filePercent } from '@/core/player/quran-flow';
import type { RecitationState } from '@/core/player/recitation';
import { nextWaitText, surahName, waitingText } from '@/core/player/texts';
import type { ReaderParams } from '@/core/reader/params';
import type { I18n } from '@/core/text/i18n';
import { gettingReady } from './mini-player';

export type MiniView = {
  /** What the round sign in front shows; only "play" and "pause" can be pressed. */
  sign: 'play' | 'pause' | 'spinner' | 'download';
  title: string;
  detail: string;
  /** Where a press on the words leads; null for nowhere. */
  opens: ReaderParams | null;
  retry: boolean;
  /** Whether it can step through ayahs. */
  steps: boolean;
};

export type MiniInput = Pick<RecitationState, 'player' | 'waiting' | 'nextWait'> & {
  pack: QuranPack;
  progress: PackProgress | null;
  streaming: boolean;
};

/** What the small player says. Null if there is nothing to show. */
export function miniView({ player, waiting, nextWait, ...from }: MiniInput, i18n: I18n): MiniView | null {
  const { t, number } = i18n;
  const { pack, progress, streaming } = from;
  const { status, surah, ayah, queue } = player;
  const sounding = status === 'playing' || status === 'loading';
  const percentOf = (of: number) => (progress ? filePercent(progress, packFileName(pack, of)) : 0);
  const still = { opens: null, steps: false };

  if (nextWait && !sounding)
    return {
      ...still,
      sign: nextWait.why === 'coming' ? 'spinner' : 'download',
      title: surahName(nextWait.surah),
      detail: nextWaitText(nextWait, i18n),
      opens: { n: String(nextWait.surah), ayah: '1', from: 'listening' },
      retry: nextWait.why !== 'coming',
    };

  const loading = (percent: number) =>
    percent > 0 ? t('player.mini.loading.percent', { percent: number(percent) }) : t('player.mini.loading');
  const pending = gettingReady(status, waiting);
  if (pending) {
    const failed = waitingText(pending, i18n);
    return {
      ...still,
      sign: failed ? 'download' : 'spinner',
      title: surahName(pending.surah),
      detail: failed ?? loading(percentOf(pending.surah)),
      retry: failed !== null,
    };
  }
  if (surah < 1) return null;

  const left = player.durationMs - player.positionMs;
  const voice = [pack.voice, left > 0 && t('player.mini.left', { time: i18n.duration(left) })];
  const detail = () => {
    if (streaming) return t('quran.stream.playing', { percent: number(percentOf(surah)) });
    if (status === 'loading') return loading(percentOf(surah));
    if (!queue) return voice.filter(Boolean).join(' · ');
    const place = { i: number(queue.index + 1), n: number(queue.count) };
    return t('player.mini.list', { playlist: queue.label, ...place });
  };
  const shown = Math.max(1, ayah);
  return {
    // During a pause between ayahs a press goes on at once.
    sign: status === 'loading' ? 'spinner' : status === 'playing' && !player.gap ? 'pause' : 'play',
    title:
      status === 'loading' && ayah < 1
        ? surahName(surah)
        : t('player.mini.ayah', { surah: surahName(surah), ayah: number(shown) }),
    detail: detail(),
    opens: { n: String(surah), ayah: String(shown), from: queue ? 'playlist' : 'listening' },
    retry: false,
    steps: true,
  };
}
