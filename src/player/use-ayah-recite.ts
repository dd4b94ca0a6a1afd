import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import { reciterPack } from '@/core/content/list';
import { log } from '@/core/document/log';
import { AyahRecite, type Recital } from '@/core/player/ayah-recite';
import { Subscribers } from '@/core/subscribers';
import { voiceDownloads, voiceFiles, voices } from '@/src/content/voices';
import { onForeground } from '@/src/platform/app-state';
import { backgroundTimers } from '@/src/platform/background-timers';
import { claimSound } from '@/src/platform/claim-sound';
import { openMedia } from '@/src/platform/media';
import { onPhoneAudio } from '@/src/platform/phone-audio';
import { ensureAudioMode } from '@/src/platform/sound';
import { settings } from '@/src/state/settings';
import { platformMediaPlayer } from './platform-media-player';
import { timings } from './timings';

type Controls = Pick<AyahRecite, 'play' | 'toggle' | 'prepare' | 'sayWords' | 'stop'>;

/**
 * Plays a few ayahs or words for one screen. Stops when it is left or covered by another, which may have a sound of its
 * own and has no button for this one.
 */
export function useAyahRecite(): Recital & Controls {
  const [{ recite, subscribe }] = useState(open);
  useEffect(() => voices.subscribe(() => recite.downloadMoved()), [recite]);
  // It would begin aloud as soon as its file has come.
  useEffect(
    () => onForeground((active) => !active && recite.recital.status === 'fetching' && recite.stop()),
    [recite],
  );
  useEffect(() => onPhoneAudio((event) => event === 'headphones-out' && recite.stop()), [recite]);
  useFocusEffect(useCallback(() => () => recite.stop(), [recite]));
  const recital = useSyncExternalStore(subscribe, () => recite.recital);
  return {
    ...recital,
    play: (...span) => recite.play(...span),
    toggle: (...span) => recite.toggle(...span),
    prepare: (surah) => recite.prepare(surah),
    sayWords: (...words) => recite.sayWords(...words),
    stop: () => recite.stop(),
  };
}

function open() {
  const subscribers = new Subscribers();
  const stop = () => recite.stop();
  const recite = new AyahRecite({
    pack: () => reciterPack(settings.read().quran.reciter),
    files: voiceFiles,
    downloads: voiceDownloads,
    timings,
    media: () => {
      ensureAudioMode((error) => log('audio-mode-error', error));
      return platformMediaPlayer(openMedia, backgroundTimers, () => {});
    },
    timers: backgroundTimers,
    silenceOthers: () => claimSound(stop),
    notify: () => subscribers.notify(),
  });
  return { recite, subscribe: subscribers.add };
}
