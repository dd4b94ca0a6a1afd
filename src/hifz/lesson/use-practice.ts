import { useFocusEffect } from 'expo-router';
import { useCallback, useContext, useEffect, useEffectEvent, useRef, useState } from 'react';
import type { Stop } from '@/core/hifz/course';
import { Practice, type PracticePorts } from '@/core/hifz/practice';
import { backgroundTimers } from '@/src/platform/background-timers';
import { onAdhanCall } from '@/src/player/adhan-call';
import { useAyahRecite } from '@/src/player/use-ayah-recite';
import { settings } from '@/src/state/settings';
import { ListeningAidContext } from '../aid';
import { hapticMark } from '../haptic-mark';

type PracticeOptions = {
  surah: number;
  course: readonly Stop[];
  /** Where in the course to begin. */
  start: number;
  onDone: (learned: readonly number[]) => void;
  /** Starts the recitation as soon as the audio ends. */
  recitesAfterListening?: boolean;
};

/** Runs a practice course with its audio, and with the app's listening if there is any. */
export function usePractice({ surah, course, start, onDone, recitesAfterListening }: PracticeOptions) {
  const { useListener } = useContext(ListeningAidContext);
  const recital = useAyahRecite();
  const [peeking, setPeeking] = useState(false);
  const done = useEffectEvent(onDone);
  const [practice] = useState(() => {
    const { play, sayWords, stop } = recital;
    const ports: PracticePorts = {
      play: ({ from, to, breath }) => {
        stop();
        const said = breath && sayWords(surah, from, breath.from, breath.to - breath.from);
        if (!said) void play(surah, from, to);
      },
      stopAudio: stop,
      timers: backgroundTimers,
      vibrate: hapticMark,
      onChange: (now) => setState(now),
      onDone: (learned) => done(learned),
    };
    return new Practice(course, start, ports, recitesAfterListening);
  });
  const [state, setState] = useState(practice.state);
  useFocusEffect(
    useCallback(() => {
      practice.open();
      return () => practice.close();
    }, [practice]),
  );

  const { status, failed } = recital;
  const before = useRef(status);
  useEffect(() => {
    const wasHeard = before.current === 'playing';
    before.current = status;
    if (status === 'idle') practice.onAudioEnded(wasHeard && !failed);
  }, [status, failed, practice]);
  // The app would take the adhan for a wrong recitation, and play the ayah over it.
  useEffect(
    () =>
      onAdhanCall(() => {
        before.current = 'idle'; // the audio is stopped, not heard to its end
        practice.pause();
      }),
    [practice],
  );

  const parent = settings.use(({ hifz }) => hifz.who === 'child');
  const { at, take } = state;
  const stop = course[at];
  const heard = useListener(take > 0 && !parent ? { surah, stop, take } : null, peeking, (verdict) =>
    practice.onVerdict(verdict),
  );
  return { practice, stop, recital, heard, peeking, setPeeking, ...state };
}
