import {
  type CompassReading,
  compassAfter,
  compassOnError,
  compassOnStart,
  STEP_MS,
  steadyHeading,
  WAIT_MS,
} from '@/core/places/compass';
import type { Compass, Heading } from '@/src/platform/compass.types';

type Notify = (reading: CompassReading) => void;

/** Reports the state of the compass and where the phone points, until the returned function is called. */
export function followCompass({ allowed, watch }: Pick<Compass, 'allowed' | 'watch'>, notify: Notify) {
  let isStopped = false;
  let reading: CompassReading | undefined;
  let timeout: ReturnType<typeof setTimeout>;
  let unwatch = () => {};

  const report: Notify = (next) => {
    if (isStopped) return;
    reading = next;
    notify(next);
  };
  const needle = followHeading(report);

  const start = async () => {
    const isAllowed = await allowed().catch(() => false);
    if (isStopped) return;
    report({ state: compassOnStart(isAllowed) });
    if (!isAllowed) return;
    timeout = setTimeout(() => {
      if (reading && reading.state !== 'live') report({ state: compassAfter(reading.state, WAIT_MS) });
    }, WAIT_MS);
    const watching = await watch((heading) => isStopped || needle.measured(heading)).catch(() => null);
    if (isStopped) return watching?.();
    if (watching) {
      unwatch = watching;
      return;
    }
    clearTimeout(timeout);
    report({ state: compassOnError(isAllowed) });
  };
  void start();

  return () => {
    isStopped = true;
    clearTimeout(timeout);
    needle.stop();
    unwatch();
  };
}

/**
 * Moves the heading in steps towards the last measured one. A phone reports only turns of some degrees: without these
 * steps, the heading of one that is held still would stop short of the truth.
 */
function followHeading(notify: Notify) {
  let last: Heading;
  let shown: number | undefined;
  let steps: ReturnType<typeof setInterval> | undefined;

  const stop = () => {
    clearInterval(steps);
    steps = undefined;
  };
  const step = () => {
    const { degrees, accuracy, trueNorth } = last;
    shown = shown === undefined ? degrees : steadyHeading(shown, degrees);
    notify({ state: 'live', heading: shown, accuracy, trueNorth });
    if (shown === degrees) stop();
  };
  const measured = (heading: Heading) => {
    last = heading;
    if (steps !== undefined) return;
    step();
    if (shown !== heading.degrees) steps = setInterval(step, STEP_MS);
  };
  return { measured, stop };
}
