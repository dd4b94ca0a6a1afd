import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';
import { reciterPack } from '@/core/content/list';
import { log } from '@/core/document/log';
import { voiceDownloads, voiceFiles, voices } from '@/src/content/voices';
import { claimSound } from '@/src/platform/claim-sound';
import { onPhoneAudio } from '@/src/platform/phone-audio';
import { ensureAudioMode, openSound } from '@/src/platform/sound';
import type { Sound } from '@/src/platform/sound.types';
import { settings } from '@/src/state/settings';

/** Downloads the sounds of a lesson while the user still reads. */
export function downloadLessonSound(surah: number) {
  const pack = reciterPack(settings.read().quran.reciter);
  const files = voiceFiles(pack);
  if (!files.has(surah) || !files.prelude('istiadhah')) voiceDownloads.add(pack, [surah]);
}

/** Plays the isti'adhah in the reciter's voice, and the basmala after it where the lesson needs one. */
export function useOpeningSound() {
  voices.use(({ storeVersion }) => storeVersion);
  const reciter = settings.use((now) => now.quran.reciter);
  const files = voiceFiles(reciterPack(reciter));
  const [sequence] = useState(soundSequence);
  useFocusEffect(useCallback(() => sequence.stop, [sequence]));
  useEffect(() => onPhoneAudio((event) => event === 'headphones-out' && sequence.stop()), [sequence]);
  return {
    available: files.prelude('istiadhah') !== undefined,
    stop: sequence.stop,
    play: (basmala: boolean) => {
      const wanted = [files.prelude('istiadhah'), basmala ? files.prelude('basmala') : undefined];
      sequence.play(wanted.filter((file) => file !== undefined));
    },
  };
}

function soundSequence() {
  let sound: Sound | null = null;
  const stop = () => {
    sound?.release();
    sound = null;
  };
  const next = ([file, ...rest]: readonly string[]) => {
    stop();
    if (!file) return;
    let begun = false;
    const opened = openSound(file, ({ loaded, finished }) => {
      if (sound !== opened) return;
      if (finished) next(rest);
      else if (loaded && !begun) {
        begun = true;
        opened.play();
      }
    });
    sound = opened;
  };
  const play = (files: readonly string[]) => {
    stop();
    if (files.length === 0) return;
    claimSound(stop);
    ensureAudioMode((error) => log('audio-mode-error', error));
    log('hifz-opening', { files: files.length });
    next(files);
  };
  return { play, stop };
}
