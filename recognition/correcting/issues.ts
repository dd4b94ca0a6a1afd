import type { WordPlace } from '../quran/places';

/** Kinds that concern a whole ayah. */
export const AYAH_ISSUE_KINDS: ReadonlySet<IssueKind> = new Set(['possible_skipped_ayah', 'unclear_ayah']);

export type IssueKind =
  | 'possible_omission'
  | 'possible_substitution'
  | 'possible_vowel'
  | 'possible_repetition'
  | 'possible_skipped_ayah'
  | 'unclear_ayah';

/** A word or a whole ayah that may have been recited wrongly. */
export type CorrectionIssue = WordPlace & {
  /** The word's number in the whole Quran; of an ayah its first word. */
  readonly wordIndex: number;
  readonly kind: IssueKind;
  /** For a whole ayah: its number of words. */
  readonly words?: number;
  readonly source?: 'ayah_order' | 'similar_verse';
};
