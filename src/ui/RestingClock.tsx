import { type PropsWithChildren, useContext, useLayoutEffect, useState } from 'react';
import { ClockContext, makeClock } from './clock';

/** For what is out of sight: its clock stands still, and is right again as soon as it is seen. */
export function RestingClock({ resting, children }: PropsWithChildren<{ resting: boolean }>) {
  const clock = useContext(ClockContext);
  // The same clock all the time: another one would draw everything under it anew.
  const [seen] = useState(() => clock && makeClock(clock.now()));
  useLayoutEffect(() => {
    if (resting || !clock || !seen) return;
    const follow = () => seen.set(clock.now());
    follow();
    return clock.subscribe(follow);
  }, [clock, seen, resting]);
  return <ClockContext value={seen}>{children}</ClockContext>;
}
