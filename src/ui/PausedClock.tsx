import { type PropsWithChildren, useContext, useLayoutEffect, useState } from 'react';
import { ClockContext, makeClock } from './clock';

/** Pauses the clock for components that are off screen, so that they don't re-render each minute. */
export function PausedClock({ paused, children }: PropsWithChildren<{ paused: boolean }>) {
  const clock = useContext(ClockContext);
  // Always the same clock, since another one would re-render everything inside.
  const [seen] = useState(() => clock && makeClock(clock.now()));
  useLayoutEffect(() => {
    if (paused || !clock || !seen) return;
    const follow = () => seen.set(clock.now());
    follow();
    return clock.subscribe(follow);
  }, [clock, seen, paused]);
  return <ClockContext value={seen}>{children}</ClockContext>;
}
