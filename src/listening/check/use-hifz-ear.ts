import { useEffect, useState } from 'react';
import type { HifzEar } from '@/core/tv/messages';
import { RecitationOnTv } from '@/core/tv/recitation-on-tv';
import { steadyTimers } from '@/src/platform/steady-timers';
import { openSocket, tvs } from '@/src/state/tvs';

export type HifzEarLink = {
  /** There is a TV at home that was paired. */
  paired: boolean;
  /** The one that shows the recitation, or null while none can. */
  tv: string | null;
  /** Null: nobody recites any more. */
  send: (state: HifzEar | null) => void;
};

/** A paired TV that shows a recitation check as it goes on, while `enabled`. Its screen owns the lines to the TVs. */
export function useHifzEar(enabled: boolean, preferred?: string): HifzEarLink {
  const pairings = tvs.use((known) => known.pairings().filter(({ ip }) => ip !== ''));
  const [tv, setTv] = useState<string | null>(null);
  const [connection] = useState(() => {
    const onTargetChange = () => setTv(made.target()?.tv ?? null);
    const made: RecitationOnTv = new RecitationOnTv(
      { openSocket, timers: steadyTimers, now: Date.now, onTargetChange },
      preferred,
    );
    return made;
  });
  useEffect(() => {
    if (!enabled) return;
    connection.follow(pairings);
    return connection.stopLooking;
  }, [connection, enabled, pairings]);
  useEffect(() => connection.close, [connection]);
  const paired = pairings.length > 0;
  return {
    paired,
    tv,
    send: (state) => {
      if (enabled && paired) connection.send(state);
    },
  };
}
