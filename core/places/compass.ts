import { angleBetween, normalizeDegrees } from '@/core/prayer/geo';
import type { TextKey } from '@/core/text/en';

type SilentState = 'starting' | 'permission' | 'waiting' | 'none';
export type CompassState = SilentState | 'live';

export type CompassReading =
  | { state: SilentState }
  | {
      state: 'live';
      /** Where the upper edge of what the user sees points, clockwise from north; already calmed. */
      heading: number;
      /** 0 to 3; null where the phone doesn't say. */
      accuracy: number | null;
      trueNorth: boolean;
    };

/** How long a compass may keep silent before the user is told. */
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

/** The share of the gap that one step closes while the hand is at rest, … */
const CALM_SHARE = 0.25;
/** … and the gap at which the hand is surely turning, and the step closes all of it. */
const TURNING_GAP = 45;
/** Nobody sees less than this. */
const AT_REST_GAP = 0.1;

/** How often the heading moves towards what was measured, until it has come to rest there. */
export const STEP_MS = 50;

/** The next heading to show: a trembling needle is calmed, a turning hand is followed. */
export function steadyHeading(shown: number, measured: number): number {
  const gap = angleBetween(shown, measured);
  if (Math.abs(gap) < AT_REST_GAP) return measured;
  const share = Math.min(1, CALM_SHARE + (Math.abs(gap) / TURNING_GAP) * (1 - CALM_SHARE));
  return normalizeDegrees(shown + gap * share);
}
