import { useEffect, useRef } from 'react';
import { Easing, withTiming } from 'react-native-reanimated';
import { Clip } from '@/src/platform/clip';
import { useSteady } from '@/src/ui/steady';
import { useTimer } from '@/src/ui/use-timer';
import type { DiveMotion } from './use-dive';

const START_WAIT_MS = 3000;
const LONGEST_MS = 9000;
const FADE_MS = 300;
/** For a clip that doesn't tell how long it is. */
const USUAL_SECONDS = 4;

type Props = {
  uri: string;
  motion: DiveMotion;
  onLanded: () => void;
  /** Why it doesn't play. */
  onInstead: (why: string) => void;
};

/** The way down, played once. It ends by landing or by saying why not, and never by both. */
export function DiveClip({ uri, motion, onLanded, onInstead }: Props) {
  const { clipIn, travel, hold } = motion;
  const stage = useRef<'waiting' | 'playing' | 'over'>('waiting');
  const limit = useTimer();
  const fading = useTimer();
  const { begin, end } = useSteady({
    begin: (seconds: number | null) => {
      if (stage.current !== 'waiting') return;
      stage.current = 'playing';
      const ms = 1000 * (seconds ?? USUAL_SECONDS);
      clipIn.value = withTiming(1, { duration: FADE_MS });
      travel.value = withTiming(1, { duration: ms, easing: Easing.inOut(Easing.cubic) });
      fading.start(Math.max(0, ms - FADE_MS), () => {
        hold.value = withTiming(1, { duration: FADE_MS });
      });
      limit.start(LONGEST_MS, () => end('too long'));
    },
    end: (why: string) => {
      const before = stage.current;
      stage.current = 'over';
      limit.stop();
      fading.stop();
      if (before === 'playing') onLanded();
      if (before === 'waiting') onInstead(why);
    },
  });
  useEffect(() => {
    limit.start(START_WAIT_MS, () => end('slow to start'));
    return () => {
      stage.current = 'over';
    };
  }, [limit, end]);
  return <Clip uri={uri} onBegin={begin} onEnd={() => end('ended before a frame')} onError={end} />;
}
