import type { WordPlace } from '../quran/places';

export type WordState = 'ok' | 'unsure' | 'wrong' | 'skipped' | 'pending';

/** Goodness of pronunciation: how well the frames fit, for each sound. 0 is best, -20 the least. */
export type Scores = {
  /** The word's sounds, the same said twice, and silence. */
  readonly gop?: number;
  readonly gopTwice?: number;
  readonly gopNone?: number;
  /**
   * How much better the sounds fit if the word was said twice, and how well they fit this word and the next together.
   */
  readonly repGain?: number;
  readonly pairGop?: number;
};

/** How a word was recited. Optional figures are missing where they weren't calculated. */
export type WordVerdict = WordPlace &
  Scores & {
    /** Counted from 0 through the whole Quran. */
    readonly wordIndex: number;
    readonly state: WordState;
    /** How many sounds the word has. */
    readonly sounds?: number;
    /** How far what was heard is from the word's sounds: 0 is the same. */
    readonly distance: number;
    /** Heard characters for each expected one. */
    readonly heardRatio: number;
    /** How sure the model was of what it heard, from 0 to 1. */
    readonly margin: number;
    readonly vowelErrors: number;
    readonly vowelMargin: number;
    /** How likely the reciter slipped on the word, from 0 to 1. */
    readonly slip?: number;
    /** The reciter went back, and said a word before this one in its place. */
    readonly isAwaited?: boolean;
    /** What was left out: the sounds fit the text far better without this word, or without its whole ayah. */
    readonly leftOut?: 'word' | 'ayah' | null;
  };
