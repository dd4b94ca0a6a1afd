import type { CorrectionState } from '../correcting/controller';
import type { CorrectionIssue } from '../correcting/issues';
import type { EngineEvent } from '../engine/events';
import type { AyahPlace } from '../quran/places';
import type { FallbackMatch } from '../quran/whole-ayah';

type VerseCandidate = AyahPlace & {
  /** The last ayah, for several in a row. Only the text engine gives it. */
  readonly ayah_end?: number | null;
  readonly confidence: number;
  readonly rank: number;
  readonly source: string;
};
type SurroundingVerse = AyahPlace & { readonly text: string; readonly is_current: boolean };

/** The word that the reciter is at, and the words of its ayah that were heard. Words count from 0. */
type WordProgress = AyahPlace & {
  readonly type: 'word_progress';
  readonly word_index: number;
  readonly total_words: number;
  readonly matched_indices: readonly number[];
};

/** An ayah that was recited. Sent once for each. */
export type VerseMatch = AyahPlace & {
  readonly type: 'verse_match';
  readonly verse_text: string;
  readonly surah_name: string;
  readonly confidence: number;
  readonly surrounding_verses: readonly SurroundingVerse[];
};

export type SessionEvent =
  | WordProgress
  | VerseMatch
  | {
      readonly type: 'verse_candidate';
      readonly candidates: readonly VerseCandidate[];
      readonly stable: boolean;
      readonly final_flush: boolean;
    }
  | { readonly type: 'raw_transcript'; readonly text: string; readonly confidence: number }
  | { readonly type: 'correction'; readonly state: CorrectionState; readonly totalWords: number }
  | { readonly type: 'correction_note'; readonly issue: CorrectionIssue }
  | {
      readonly type: 'final_sequence';
      readonly verses: readonly (AyahPlace & { readonly confidence: number })[];
      readonly confidence: number;
    }
  | DebugEvent;

/** What the engine reported, sent only with the setting `debug`. */
export type DebugEvent = {
  readonly type: 'debug';
  readonly at: number;
} & (
  | {
      [Type in EngineEvent['type']]: { event: Type; data: Extract<EngineEvent, { type: Type }> };
    }[EngineEvent['type']]
  | { readonly event: 'fallback'; readonly data: FallbackMatch }
);

/** Half up, as all figures in events. */
export const twoDecimals = (value: number) => Math.floor(value * 100 + 0.5) / 100;
