import { SAMPLE_RATE } from '../../config';
import { CONSERVATIVE_STREAMING_CONFIG as CAREFUL } from './streaming-config';

// Fixed numbers of the text engine.

/** A verse must be at least this similar to become a candidate. */
export const RAW_TRANSCRIPT_THRESHOLD = 0.25;
/** Ayahs in a row that are matched as one. */
export const DISCOVERY_MAX_SPAN = 4;
/** How many candidates are weighed; more while the text says little. */
export const DISCOVERY_TOP_SINGLE_CANDIDATES = 64;
export const DISCOVERY_TOP_SURAHS = 5;
export const DISCOVERY_EXPANDED_CANDIDATES = 200;
/** A transcript with no more words is short. */
export const DISCOVERY_LOW_CONFIDENCE_WORDS = 4;
export const DISCOVERY_LOW_CONFIDENCE_CHARS = 18;
/** What text, sound and length weigh; the text of a short transcript weighs less. */
export const DISCOVERY_FUSION_TEXT_WEIGHT = 0.6;
export const DISCOVERY_FUSION_ACOUSTIC_WEIGHT = 0.25;
export const DISCOVERY_FUSION_LENGTH_WEIGHT = 0.15;
export const DISCOVERY_FUSION_LOW_TEXT_WEIGHT = 0.45;
export const DISCOVERY_FUSION_LOW_ACOUSTIC_WEIGHT = 0.4;
export const DISCOVERY_FUSION_LOW_LENGTH_WEIGHT = 0.15;
/** The lead at which the best of all takes the place of the best by its text. */
export const DISCOVERY_FUSION_SELECTION_GAP = 0.08;
/** From here on a verse counts as surely recited. */
export const TRACKING_WEAK_COMMIT_CONFIDENCE = 0.6;

// The values of the careful preset, for programs with their own engine.

export const TRIGGER_SECONDS = CAREFUL.discoveryTriggerSec;
export const TRIGGER_SAMPLES = TRIGGER_SECONDS * SAMPLE_RATE;
export const MAX_WINDOW_SECONDS = CAREFUL.discoveryMaxWindowSec;
export const MAX_WINDOW_SAMPLES = MAX_WINDOW_SECONDS * SAMPLE_RATE;
export const SILENCE_RMS_THRESHOLD = CAREFUL.silenceRmsThreshold;
export const UTTERANCE_FINAL_SILENCE_SECONDS = CAREFUL.finalSilenceSec;
export const UTTERANCE_FINAL_SILENCE_SAMPLES = UTTERANCE_FINAL_SILENCE_SECONDS * SAMPLE_RATE;
export const VERSE_MATCH_THRESHOLD = CAREFUL.verseMatchThreshold;
export const FIRST_MATCH_THRESHOLD = CAREFUL.firstMatchThreshold;
export const DISCOVERY_REPEAT_CYCLES = CAREFUL.discoveryRepeatCycles;
export const ACOUSTIC_CLEAR_MARGIN = CAREFUL.acousticClearMargin;
export const ACOUSTIC_CONTINUATION_MARGIN = CAREFUL.acousticContinuationMargin;
export const NON_CONTINUATION_JUMP_THRESHOLD = CAREFUL.nonContinuationJumpThreshold;
export const TRACKING_TRIGGER_SECONDS = CAREFUL.trackingTriggerSec;
export const TRACKING_TRIGGER_SAMPLES = TRACKING_TRIGGER_SECONDS * SAMPLE_RATE;
export const TRACKING_SILENCE_TIMEOUT = CAREFUL.trackingSilenceTimeoutSec;
export const TRACKING_SILENCE_SAMPLES = TRACKING_SILENCE_TIMEOUT * SAMPLE_RATE;
export const TRACKING_MAX_WINDOW_SECONDS = CAREFUL.trackingMaxWindowSec;
export const TRACKING_MAX_WINDOW_SAMPLES = TRACKING_MAX_WINDOW_SECONDS * SAMPLE_RATE;
export const STALE_CYCLE_LIMIT = CAREFUL.staleCycleLimit;
export const LOOKAHEAD = CAREFUL.lookaheadWords;
export const TRACKING_PREFIX_TOLERANCE = CAREFUL.trackingPrefixTolerance;
export const TRACKING_COMPLETION_COVERAGE = CAREFUL.trackingCompletionCoverage;
export const ADVANCE_RELATIVE_MARGIN = CAREFUL.advanceRelativeMargin;
export const ADVANCE_PREFIX_TOKENS = CAREFUL.advancePrefixTokens;
export const ADVANCE_FLUSH_STRICT_MARGIN = CAREFUL.advanceFlushStrictMargin;
export const ACOUSTIC_OVERRIDE_TEXT_THRESHOLD = 0.55;
export const ACOUSTIC_OVERRIDE_MIN_MARGIN = 0.25;
