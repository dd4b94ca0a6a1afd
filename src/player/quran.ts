import { onContentList } from '@/core/content/list';
import { log } from '@/core/document/log';
import type { SystemMove } from '@/core/player/playback-follower';
import { Recitation, type RecitationState } from '@/core/player/recitation';
import type { SleepChoice } from '@/core/player/sleep';
import type { RepeatSetting } from '@/core/player/state';
import { PACK_SERVER } from '@/core/text/addresses';
import { voiceDownloads, voiceFiles, voices } from '@/src/content/voices';
import { backgroundTimers } from '@/src/platform/background-timers';
import { openMedia } from '@/src/platform/media';
import { network } from '@/src/platform/network';
import { isInCall } from '@/src/platform/phone-audio';
import { ensureAudioMode } from '@/src/platform/sound';
import { createPersistedState, type PersistedState } from '@/src/state/persisted-state';
import { settings } from '@/src/state/settings';
import { focusForPlay } from './focus';
import { platformMediaPlayer } from './platform-media-player';
import { connectToSystemAudio } from './system';
import { timings } from './timings';

let recitation: Recitation | undefined;

/** Creates the recitation at its first use, because the settings can't be read while the app's modules load. */
function open(): Recitation {
  if (recitation) return recitation;
  const { onSystemMove, onStateChange } = connectToSystemAudio({
    status: () => quran.read().player.status,
    toggle: () => {
      const { player, waiting, nextWait } = quran.read();
      // The lock screen's button also stands there while the next surah is awaited.
      if (player.status === 'ended' && (waiting || nextWait)) quran.retryNext();
      else quran.toggle();
    },
    pause: () => quran.pause(),
    stop: () => quran.stop(),
    stepSurah: (offset) => quran.stepSurah(offset),
    seekMs: (ms) => quran.seekMs(ms),
  });
  const onPlayerMove = (move: SystemMove) => {
    // In a silence the lock screen shows a play button, which ends it as the app's own does.
    if (move === 'resume' && quran.read().player.gap) quran.skipGap();
    else onSystemMove(move);
  };
  recitation = new Recitation({
    settings,
    media: () => platformMediaPlayer(openMedia, backgroundTimers, onPlayerMove, focusForPlay),
    timers: backgroundTimers,
    timings,
    files: voiceFiles,
    downloads: voiceDownloads,
    network: { server: PACK_SERVER, sizeAt, offline },
    now: Date.now,
    prepareSound: () => ensureAudioMode((error) => log('audio-mode-error', error)),
    notify: (state) => {
      recitationState.update(() => state);
      onStateChange(state);
    },
  });
  const { settingsMoved, downloadMoved, networkBack } = recitation;
  settings.subscribe(settingsMoved);
  onContentList(settingsMoved);
  voices.subscribe(downloadMoved);
  try {
    network.watch(({ connected }) => connected && !isInCall() && networkBack());
  } catch (error) {
    log('quran-network-listen-failed', error); // the user can still press "Try again"
  }
  return recitation;
}

const ANSWER_MS = 15_000;

async function sizeAt(address: string): Promise<number | null> {
  const patience = new AbortController();
  const timer = setTimeout(() => patience.abort(), ANSWER_MS);
  const { signal } = patience;
  const answer = await fetch(address, { method: 'HEAD', cache: 'no-store', signal }).catch(() => null);
  clearTimeout(timer);
  return answer?.ok ? Number(answer.headers.get('content-length')) : null;
}

const offline = async () => (await network.now().catch(() => null))?.connected === false;

const recitationState: PersistedState<RecitationState> = createPersistedState<RecitationState>({
  load: () => open().state,
  blank: () => open().state,
  save: () => true, // kept only while the app runs
});

/**
 * The player of the Quran: its state, and all its controls.
 *
 *     const playing = quran.use(({ player }) => player.status === 'playing');
 *     quran.play(2, 255)                                     from an ayah on
 *     quran.play(2, 255, { stopAfter: 257 })                 and no further
 *     quran.playQueue([{ surah: 18, from: 1, to: 10 }])      parts, one after the other
 *     quran.playPlaylist('sleep')
 *
 * A request that waits for its file is in `waiting`, a next surah that does in `nextWait`. `retryNext()` retries both.
 */
export const quran = {
  use: recitationState.use,
  read: recitationState.read,
  subscribe: recitationState.subscribe,

  play: (surah: number, ayah?: number, how?: Parameters<Recitation['play']>[2]) =>
    open().play(surah, ayah, how),
  playQueue: (...queue: Parameters<Recitation['playQueue']>) => open().playQueue(...queue),
  playPlaylist: (id: string, index?: number, startAyah?: number) => open().playPlaylist(id, index, startAyah),
  resumeHeard: () => open().resumeHeard(),
  retryNext: () => open().retryNext(),
  fetchSurahs: (surahs: readonly number[]) => open().fetchSurahs(surahs),

  toggle: () => open().toggle(),
  pause: () => open().pause(),
  stop: () => open().stop(),
  skipGap: () => open().skipGap(),
  seekAyah: (ayah: number) => open().seekAyah(ayah),
  stepAyah: (offset: number) => open().stepAyah(offset),
  stepSurah: (offset: 1 | -1) => open().stepSurah(offset),
  seek: (fraction: number) => open().seek(fraction),
  seekMs: (ms: number) => open().seekMs(ms),

  setRepeat: (change: Partial<RepeatSetting>) => open().setRepeat(change),
  setSleep: (choice: SleepChoice | null) => open().setSleep(choice),
  setRate: (rate: Parameters<Recitation['setRate']>[0]) => open().setRate(rate),

  hasAudio: (surah: number) => open().hasAudio(surah),
  isStreaming: (surah: number) => open().isStreaming(surah),
  translationMissing: (surah: number) => open().translationMissing(surah),
};

/** Whether a surah is on this phone in the current voice. */
export function useHasAudio(surah: number): boolean {
  voices.use(({ storeVersion }) => storeVersion);
  quran.use(({ pack }) => pack);
  return quran.hasAudio(surah);
}
