import { roundTo } from './measures';
import type { Held, RecitationTracker } from './tracker';

/** How far into its verse the reciter was when going on was weighed. */
export type Position = {
  readonly word_position: number;
  readonly total_words: number;
  readonly coverage: number;
  readonly completion_target: number;
  readonly final_word: boolean;
};
const NOWHERE: Position = {
  word_position: 0,
  total_words: 0,
  coverage: 0,
  completion_target: 0,
  final_word: false,
};

/** Null for a margin without a rival. */
const shown = (margin: number) => (margin === Infinity ? null : roundTo(margin, 3));

/** Reports whether the tracker went on to another verse, and why. */
export function tellDecision(
  { config, emitDiagnostic }: RecitationTracker,
  from_ref: string,
  to_ref: string | null,
  reason: string,
  { armed = false, margin = Infinity, position = NOWHERE } = {},
) {
  emitDiagnostic('advance_decision', {
    from_ref,
    to_ref,
    action: armed ? 'armed' : 'blocked',
    reason,
    ...position,
    advance_ok: armed,
    early_advance_ok: armed,
    margin: shown(margin),
    normal_margin: config.advanceRelativeMargin,
    strict_margin: config.advanceFlushStrictMargin,
  });
}

/** Reports whether a held match was sent or dropped. */
export const tellEmission = (
  { total, emitDiagnostic }: RecitationTracker,
  { margin, since }: Pick<Held, 'margin' | 'since'>,
  action: 'armed' | 'confirmed' | 'final_flush_emit' | 'cascade_blocked',
  ref: string,
  matched?: readonly number[],
) =>
  emitDiagnostic('pending_emission', {
    action,
    ref,
    margin: shown(margin),
    fresh_samples: total - since,
    ...(matched && { matched_indices: matched }),
  });
