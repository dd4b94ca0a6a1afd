import { useEffect, useRef } from 'react';
import { Easing, withTiming } from 'react-native-reanimated';
import { Clip } from '@/src/platform/clip';
import { useStableCallbacks } from '@/src/ui/use-stable-callbacks';
import { useTimer } from '@/src/ui/use-timer';
import type { DiveMotion } from './use-dive';

const START_TIMEOUT_MS = 3000;
const MAX_MS = 9000;
const FADE_MS = 300;
/** The length of a clip that doesn't tell its own. */
const DEFAULT_SECONDS = 4;

type Props = {
  uri: string;
  motion: DiveMotion;
  onLanded: () => void;
  onFailed: (why: string) => void;
};

/** Plays the clip of a dive once. Then calls `onLanded`, or `onFailed` if it never began to play. */
export function DiveClip({ uri, motion, onLanded, onFailed }: Props) {
  const { clipIn, travel, hold } = motion;
  const state = useRef<'waiting' | 'playing' | 'ended'>('waiting');
  const timeout = useTimer();
  const fadeTimer = useTimer();
  const { begin, end } = useStableCallbacks({
    begin: (seconds: number | null) => {
      if (state.current !== 'waiting') return;
      state.current = 'playing';
      const ms = 1000 * (seconds ?? DEFAULT_SECONDS);
      clipIn.value = withTiming(1, { duration: FADE_MS });
      travel.value = withTiming(1, { duration: ms, easing: Easing.inOut(Easing.cubic) });
      fadeTimer.start(Math.max(0, ms - FADE_MS), () => {
        hold.value = withTiming(1, { duration: FADE_MS });
      });
      timeout.start(MAX_MS, () => end('too long'));
    },
    end: (why: string) => {
      const before = state.current;
      state.current = 'ended';
      timeout.stop();
      fadeTimer.stop();
      if (before === 'playing') onLanded();
      if (before === 'waiting') onFailed(why);
    },
  });
  useEffect(() => {
    timeout.start(START_TIMEOUT_MS, () => end('slow to start'));
    return () => {
      state.current = 'ended';
    };
  }, [timeout, end]);
  return <Clip uri={uri} onBegin={begin} onEnd={() => end('ended before a frame')} onError={end} />;
}
