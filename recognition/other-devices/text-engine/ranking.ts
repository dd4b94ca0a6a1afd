/*
 * Blends three measures of each candidate into one fusion score and sorts by it. The text score
 * arrives with the candidate, the sound score comes from scoring its tokens against the acoustic
 * output, and the length fit compares token counts. Short transcripts get weights of their own.
 * Without acoustic output the text score alone decides.
 */
import { words } from './arabic';
import {
  DISCOVERY_FUSION_ACOUSTIC_WEIGHT,
  DISCOVERY_FUSION_LENGTH_WEIGHT,
  DISCOVERY_FUSION_LOW_ACOUSTIC_WEIGHT,
  DISCOVERY_FUSION_LOW_LENGTH_WEIGHT,
  DISCOVERY_FUSION_LOW_TEXT_WEIGHT,
  DISCOVERY_FUSION_TEXT_WEIGHT,
  DISCOVERY_LOW_CONFIDENCE_CHARS,
  DISCOVERY_LOW_CONFIDENCE_WORDS,
} from './constants';
import { scoreCtcCandidates } from './ctc-scores';
import { roundTo } from './measures';
import { refKey } from './ref-key';
import type { TranscribeResult } from './tracker';
import type { VerseCandidate } from './verse-candidates';

/** A candidate weighed by its text, its sound and its length. */
export type RankedCandidate = {
  readonly candidate: VerseCandidate;
  readonly acousticScore: number;
  /**
   * The gap to the next candidate in the order of the acoustic scoring, not in the final ranking;
   * 0 for the last one.
   */
  readonly acousticMargin: number;
  readonly feasible: boolean;
  readonly lengthFit: number;
  readonly fusionScore: number;
};

/** Weights of text, sound and length. */
const WEIGHTS = {
  long: [DISCOVERY_FUSION_TEXT_WEIGHT, DISCOVERY_FUSION_ACOUSTIC_WEIGHT, DISCOVERY_FUSION_LENGTH_WEIGHT],
  short: [
    DISCOVERY_FUSION_LOW_TEXT_WEIGHT,
    DISCOVERY_FUSION_LOW_ACOUSTIC_WEIGHT,
    DISCOVERY_FUSION_LOW_LENGTH_WEIGHT,
  ],
};

/** The candidates in the order of how well they fit what was heard. */
export function rankCandidates(
  candidates: readonly VerseCandidate[],
  { acoustic, text, tokenIds }: TranscribeResult,
): RankedCandidate[] {
  if (!acoustic) {
    // Placeholders: feasible is false here because no sound was scored, not because the candidate
    // failed.
    const none = { acousticScore: 0, acousticMargin: 0, feasible: false, lengthFit: 1 };
    return candidates
      .map((candidate) => ({ candidate, ...none, fusionScore: candidate.stage_a_score }))
      .sort((one, other) => other.fusionScore - one.fusionScore);
  }
  const spoken = words(text);
  const short =
    spoken.length <= DISCOVERY_LOW_CONFIDENCE_WORDS ||
    spoken.join('').length <= DISCOVERY_LOW_CONFIDENCE_CHARS;
  const [byText, bySound, byLength] = WEIGHTS[short ? 'short' : 'long'];
  const scored = scoreCtcCandidates(
    acoustic,
    candidates.map((meta) => ({ ids: meta.phoneme_token_ids, meta, priorScore: meta.stage_a_score })),
  );
  const scores = scored.filter(({ feasible }) => feasible).map(({ acousticScore }) => acousticScore);
  // Takes the first score as the lowest and the last as the highest, so it depends on
  // scoreCtcCandidates returning them in ascending order. A lower score is the better one.
  const [low, high] = scores.length ? [scores[0], scores[scores.length - 1]] : [0, 1];
  // The floor avoids dividing by zero when one candidate is feasible or their scores are equal;
  // each of them then gets a sound of 1.
  const range = Math.max(high - low, 1e-6);
  return scored
    .map(({ meta, ids, acousticScore, feasible }, i) => {
      const [own, heard] = [Math.max(1, ids.length), Math.max(1, tokenIds.length)];
      // Symmetric: 6 tokens against 8 give 0.75 whichever side is longer. Counting at least 1 on
      // both sides keeps empty lists from dividing by zero.
      const lengthFit = Math.min(own, heard) / Math.max(own, heard);
      // Maps the feasible scores onto 1 for the best down to 0 for the worst: with 2 as low and 4
      // as high, a score of 3 gives 0.5.
      const sound = feasible ? 1 - (acousticScore - low) / range : 0;
      const fusion = byText * meta.stage_a_score + bySound * sound + byLength * lengthFit;
      const acousticMargin = i + 1 < scored.length ? scored[i + 1].acousticScore - acousticScore : 0;
      return {
        candidate: meta,
        acousticScore,
        acousticMargin,
        feasible,
        lengthFit,
        fusionScore: Math.min(1, fusion),
      };
    })
    .sort(
      (one, other) =>
        other.fusionScore - one.fusionScore ||
        other.candidate.stage_a_score - one.candidate.stage_a_score ||
        one.acousticScore - other.acousticScore,
    );
}

/** A candidate's figures for diagnostics. */
export const figuresOf = (one: RankedCandidate) => ({
  ref: refKey(one.candidate),
  kind: one.candidate.kind,
  stageA: roundTo(one.candidate.stage_a_score, 3),
  acoustic: roundTo(one.acousticScore, 3),
  acousticMargin: roundTo(one.acousticMargin, 3),
  lengthFit: roundTo(one.lengthFit, 3),
  fusion: roundTo(one.fusionScore, 3),
  feasible: one.feasible,
});
