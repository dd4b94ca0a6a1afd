import { useEffect, useState } from 'react';
import type { HifzEar } from '@/core/tv/messages';
import { RecitationOnTv } from '@/core/tv/recitation-on-tv';
import { backgroundTimers } from '@/src/platform/background-timers';
import { openSocket, tvs } from '@/src/state/tvs';

export type HifzEarLink = {
  /** Whether a paired TV is at home. */
  paired: boolean;
  /** The TV that shows the recitation, or null. */
  tv: string | null;
  /** Null when the recitation is over. */
  send: (state: HifzEar | null) => void;
};

/** Shows a recitation check on a paired TV while `enabled`. Its connections close with the screen. */
export function useHifzEar(enabled: boolean, preferred?: string): HifzEarLink {
  const pairings = tvs.use((known) => known.pairings().filter(({ ip }) => ip !== ''));
  const [tv, setTv] = useState<string | null>(null);
  const [connection] = useState(() => {
    const onTargetChange = () => setTv(made.target()?.tv ?? null);
    const made: RecitationOnTv = new RecitationOnTv(
      { openSocket, timers: backgroundTimers, now: Date.now, onTargetChange },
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
