/**
 * Holds the tuning values of the streaming tracker in one table, where a row carries the preset
 * values together with the permitted range. The presets are columns read out of that table, and
 * the types are derived from its keys, so a new row reaches them without further edits.
 * Normalising lays a partial configuration over the default preset and then forces the numbers
 * into their ranges.
 */
export const NEXT_VERSE_EMIT_MODES = [
  'deferred_confirm',
  'candidate_until_confirmed',
  'immediate_on_completion',
] as const;
export type NextVerseEmitMode = (typeof NEXT_VERSE_EMIT_MODES)[number];

/** Each number: three presets, and the range that it is held to. Seconds unless named otherwise. */
const NUMBERS = {
  audioChunkMs: [300, 150, 150, 100, 1000],
  discoveryTriggerSec: [2, 2, 1.5, 0.5, 6],
  trackingTriggerSec: [0.5, 0.25, 0.25, 0.15, 3],
  discoveryMaxWindowSec: [30, 30, 30, 3, 45],
  trackingMaxWindowSec: [30, 12, 12, 3, 45],
  tailAfterCommitSec: [2, 0.75, 0.75, 0, 6],
  tailAfterPendingAdvanceSec: [0.5, 0.5, 0.5, 0, 3],
  finalSilenceSec: [1.2, 1.2, 1.2, 0.3, 5],
  silenceRmsThreshold: [0.005, 0.005, 0.005, 0.001, 0.05],
  firstMatchThreshold: [0.75, 0.75, 0.75, 0.1, 0.99],
  verseMatchThreshold: [0.45, 0.45, 0.45, 0.1, 0.99],
  discoveryRepeatCycles: [2, 2, 1, 1, 5],
  acousticClearMargin: [0.12, 0.12, 0.12, 0, 1],
  acousticContinuationMargin: [0.08, 0.06, 0.04, 0, 1],
  decodeStabilityRatio: [0.7, 0.7, 0.7, 0, 1],
  nonContinuationJumpThreshold: [0.65, 0.65, 0.65, 0.1, 0.99],
  trackingCompletionCoverage: [0.95, 0.82, 0.85, 0.5, 1],
  trackingPrefixTolerance: [0.12, 0.12, 0.12, 0, 1],
  lookaheadWords: [5, 5, 5, 1, 15],
  staleCycleLimit: [4, 4, 4, 1, 12],
  trackingSilenceTimeoutSec: [4, 4, 4, 0.5, 10],
  advanceRelativeMargin: [3, 3.5, 4, -2, 8],
  advancePrefixTokens: [15, 15, 15, 3, 60],
  advanceFlushStrictMargin: [0.5, 0.5, 1, -2, 8],
} as const;
/**
 * These are counts, so normalizeStreamingConfig rounds them. Their limits are whole numbers, which
 * keeps the rounded value in range.
 */
const WHOLE = ['discoveryRepeatCycles', 'lookaheadWords', 'staleCycleLimit', 'advancePrefixTokens'];

type NumberKey = keyof typeof NUMBERS;
export type StreamingConfig = { readonly [Key in NumberKey]: number } & {
  readonly decodeStabilityEnabled: boolean;
  readonly nextVerseEmitMode: NextVerseEmitMode;
};

/**
 * Object.fromEntries loses the key names for the type checker; the cast restores them and holds
 * because the keys come from NUMBERS itself.
 */
const numbers = (numberOf: (key: NumberKey) => number) =>
  Object.fromEntries(Object.keys(NUMBERS).map((key) => [key, numberOf(key as NumberKey)])) as {
    [Key in NumberKey]: number;
  };

/**
 * The column is limited to 0, 1 and 2 because columns 3 and 4 hold the limits, not a preset.
 */
const preset = (column: 0 | 1 | 2, nextVerseEmitMode: NextVerseEmitMode): StreamingConfig => ({
  ...numbers((key) => NUMBERS[key][column]),
  decodeStabilityEnabled: true,
  nextVerseEmitMode,
});

export const CONSERVATIVE_STREAMING_CONFIG = preset(0, 'deferred_confirm');
export const BALANCED_STREAMING_CONFIG = preset(1, 'candidate_until_confirmed');
export const AGGRESSIVE_ADVANCE_STREAMING_CONFIG = preset(2, 'candidate_until_confirmed');
export const STREAMING_PRESETS = {
  conservative: CONSERVATIVE_STREAMING_CONFIG,
  balanced: BALANCED_STREAMING_CONFIG,
  aggressiveAdvance: AGGRESSIVE_ADVANCE_STREAMING_CONFIG,
};
export const DEFAULT_STREAMING_CONFIG = BALANCED_STREAMING_CONFIG;

/** Completes a partial configuration, and keeps each value within its range. */
export function normalizeStreamingConfig(config: Partial<StreamingConfig> = {}): StreamingConfig {
  // A key that is present but undefined still replaces the default. For a number it then ends at
  // the lower limit, for the emit mode at the default mode.
  const given = { ...DEFAULT_STREAMING_CONFIG, ...config };
  return {
    ...numbers((key) => {
      const [, , , least, most] = NUMBERS[key];
      const value = Number(given[key]);
      // Clamps first: 40 lookahead words become 15. NaN and both infinities give the lower limit,
      // so even Infinity does not reach the upper one.
      const held = Number.isFinite(value) ? Math.min(most, Math.max(least, value)) : least;
      // Rounds halves up, so 7.5 becomes 8.
      return WHOLE.includes(key) ? Math.floor(held + 0.5) : held;
    }),
    decodeStabilityEnabled: !!given.decodeStabilityEnabled,
    nextVerseEmitMode: NEXT_VERSE_EMIT_MODES.includes(given.nextVerseEmitMode)
      ? given.nextVerseEmitMode
      : DEFAULT_STREAMING_CONFIG.nextVerseEmitMode,
  };
}
