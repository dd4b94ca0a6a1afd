import { useEffect } from 'react';
import { MINUTE_MS } from '@/core/numbers';
import { onForeground } from '@/src/platform/app-state';
import type { makeClock } from '@/src/ui/clock';

/** Timers may fire a little early, but the tick must fall into the new minute. */
const AFTER_MS = 50;

const untilNextMinute = (now: Date): number => MINUTE_MS - (now.getTime() % MINUTE_MS) + AFTER_MS;

/** Sets the app's clock at each full minute, and when the app comes back to the front. */
export function useMinuteClock(clock: ReturnType<typeof makeClock>) {
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const tick = () => {
      clearTimeout(timer);
      const now = new Date();
      timer = setTimeout(tick, untilNextMinute(now));
      clock.set(now);
    };
    timer = setTimeout(tick, untilNextMinute(new Date()));
    const stop = onForeground((active) => active && tick());
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [clock]);
}
