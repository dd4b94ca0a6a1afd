import { type PropsWithChildren, useContext, useMemo } from 'react';
import { ClockContext } from './clock';

/** For what is out of sight: its clock stands still, and is right again as soon as it is seen. */
export function RestingClock({ resting, children }: PropsWithChildren<{ resting: boolean }>) {
  const clock = useContext(ClockContext);
  const seen = useMemo(() => {
    if (!resting || !clock) return clock;
    const stopped = clock.now();
    return { now: () => stopped, subscribe: () => () => undefined };
  }, [clock, resting]);
  return <ClockContext value={seen}>{children}</ClockContext>;
}
