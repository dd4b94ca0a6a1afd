import { useEffect, useState } from 'react';
import type { CheckRunner, CheckState } from '@/core/listening/check-runner';
import { finalHifzEar, liveHifzEar } from '@/core/listening/hifz-ear';
import { RecitationOnTv } from '@/core/tv/recitation-on-tv';
import { backgroundTimers } from '@/src/platform/background-timers';
import { quranText } from '@/src/quran/text';
import { openSocket, tvs } from '@/src/state/tvs';
import type { ListenerEngine } from '../listener-engine';

/** Shows a check and its report on a paired TV, if the user wants that. The connections close with the screen. */
export function useHifzEar(
  wanted: boolean,
  engine: ListenerEngine,
  runner: CheckRunner,
  { phase, report }: CheckState,
) {
  const pairings = tvs.use((known) => known.pairings().filter(({ ip }) => ip !== ''));
  const [tv, setTv] = useState<string | null>(null);
  const [connection] = useState(() => {
    const onTargetChange = () => setTv(made.target()?.tv ?? null);
    const made: RecitationOnTv = new RecitationOnTv({
      openSocket,
      timers: backgroundTimers,
      now: Date.now,
      onTargetChange,
    });
    return made;
  });
  const enabled = wanted && phase === 'listening';
  useEffect(() => {
    if (!enabled) return;
    connection.follow(pairings);
    return connection.stopLooking;
  }, [connection, enabled, pairings]);
  useEffect(() => connection.close, [connection]);

  useEffect(() => {
    if (!enabled) return;
    return engine.subscribe(() => {
      const soFar = runner.reportSoFar();
      if (soFar) connection.send(liveHifzEar(engine.read(), soFar, quranText));
    });
  }, [connection, enabled, engine, runner]);
  useEffect(() => {
    if (wanted && report) connection.send(finalHifzEar(report));
  }, [connection, wanted, report]);

  return {
    /** Whether a paired TV is at home. */
    paired: pairings.length > 0,
    /** The TV that shows the recitation, or null. */
    tv,
  };
}
