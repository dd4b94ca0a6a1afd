import { angleBetween, normalizeDegrees } from '@/core/prayer/geo';
import type { TextKey } from '@/core/text/en';

// The states of the compass, and how its heading is smoothed.

type SilentState = 'starting' | 'permission' | 'waiting' | 'none';
export type CompassState = SilentState | 'live';

export type CompassReading =
  | { state: SilentState }
  | {
      state: 'live';
      /** Where the upper edge of the screen points, clockwise from north, smoothed. */
      heading: number;
      /** 0 to 3, or null if the phone doesn't say. */
      accuracy: number | null;
      trueNorth: boolean;
    };

/** How long to wait for the compass before telling the user. */
export const WAIT_MS = 5000;

export const compassOnStart = (allowed: boolean): SilentState => (allowed ? 'starting' : 'permission');

export const compassOnError = (allowed: boolean): SilentState => (allowed ? 'none' : 'permission');

export const compassOnGrant = <State extends CompassState>(allowed: boolean, state: State) =>
  allowed && state === 'permission' ? 'starting' : state;

export const compassAfter = <State extends CompassState>(state: State, waitedMs: number) =>
  state === 'starting' && waitedMs >= WAIT_MS ? 'waiting' : state;

const LINES: Partial<Record<CompassState, TextKey>> = {
  starting: 'qibla.finding',
  waiting: 'qibla.waiting',
  none: 'qibla.noCompass',
};

export const compassLine = (state: CompassState): TextKey | undefined => LINES[state];

/** The share of the gap that one step closes while the phone is still. */
const CALM_SHARE = 0.25;
/** From this gap on the phone is surely turning, and a step closes all of it. */
const TURNING_GAP = 45;
/** A smaller gap can't be seen. */
const AT_REST_GAP = 0.1;

/** Time between two steps of the heading towards what was measured. */
export const STEP_MS = 50;

/** The next heading to show. Calms a trembling needle, and follows a turning phone. */
export function steadyHeading(shown: number, measured: number): number {
  const gap = angleBetween(shown, measured);
  if (Math.abs(gap) < AT_REST_GAP) return measured;
  const share = Math.min(1, CALM_SHARE + (Math.abs(gap) / TURNING_GAP) * (1 - CALM_SHARE));
  return normalizeDegrees(shown + gap * share);
}
