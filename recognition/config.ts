/** The numbers by which the recogniser decides. */
export type Config = { readonly [Key in keyof typeof DEFAULT_CONFIG]: number };

/**
 * Each comment says what a number decides, and what a higher one does. Their units:
 * - frames: what the model answers, 25 a second
 * - sounds (`Chars`): heard characters; a word of the Quran has 8 on average
 * - cost: 1 for each sound that is missing, too many or another one; less for one that is alike
 * - distance: the cost for each sound, from 0 (as expected) to 1 (another text)
 */
export const DEFAULT_CONFIG = {
  // Following a reciter through a surah: the cheapest way to explain what was heard tells where they are.

  /** Cost of a jump to any word. Higher: notices a jump later, but mistakes fewer slips for one. */
  jumpCost: 12,
  /** Cost of going back within the ayah. Higher: notices a repetition later. */
  repeatCost: 10,
  /** Cost of leaving out a word of an expected passage. Higher: rather hears it in the next one, said wrongly. */
  skipWordCost: 4,

  // Judging words

  /** Sounds that must follow a word before it is judged. Higher: judges later, and changes its mind less. */
  commitDwell: 6,
  /** Distance up to which a word is right. Higher: lets more mistakes pass. */
  okDistance: 0.15,
  /** Distance up to which a word is unsure, not wrong. Higher: calls fewer words wrong. */
  unsureDistance: 0.4,
  /** Share of a word that must be heard, or it counts as left out. Higher: more words count as left out. */
  minHeardFraction: 0.34,
  /** How sure the model must be to call a word wrong, from 0 to 1. Higher: calls fewer words wrong. */
  minMargin: 0.35,

  // Noticing that the reciter is elsewhere

  /** The last sounds by which a reciter counts as lost. Higher: notices it later, and a few slips matter less. */
  lostWindow: 120,
  /** Distance from which on they are lost, and other surahs are searched. Higher: stays with a surah for longer. */
  lostRate: 0.35,
  /** The last sounds that must fit for words to be judged. Higher: stops and resumes judging later. */
  holdWindow: 30,
  /** Distance from which on no words are judged. Higher: judges words in a worse recitation too. */
  holdRate: 0.45,

  // Finding the place

  /** Sounds that it takes at least. Higher: finds places later. */
  searchMinChars: 12,
  /** The last sounds that are searched for. Higher: tells like passages apart, but what came before disturbs longer. */
  searchQueryChars: 250,
  /** Distance up to which a place is taken. Higher: finds places sooner, and more wrong ones. */
  searchDecisiveDistance: 0.35,
  /** Distance by which it must be better than the next best. Higher: waits longer where passages are alike. */
  searchDecisiveMargin: 0.1,
  /** Frames between two searches if few sounds came. Higher: fewer searches, and places are found later. */
  searchEveryFrames: 25,
  /** New sounds that start a search at once. Higher: fewer searches too. */
  searchEveryChars: 12,
  /** Frames until a search is reported as failed; it goes on. Higher: reports it later. */
  locateFailedFrames: 375,

  // Moving to another surah

  /** Frames between two checks of the surah. Higher: notices another surah later. */
  relocateEveryFrames: 37,
  /** The last sounds that are searched for. Higher: the surah before disturbs for longer. */
  relocateQueryChars: 100,
  /** Distance up to which another surah is taken. Higher: moves more easily. */
  relocateMaxDistance: 0.3,
  /** Distance by which it must be better than the surah so far. Higher: moves less easily. */
  relocateRateMargin: 0.12,

  // Pauses

  /** Frames without progress until the search begins anew. Higher: waits longer for the reciter. */
  idleFrames: 200,
  /** Checks in a row at which they were lost, until the search begins anew. Higher: later. 0: never. */
  maxStruggles: 3,
  /** Frames of silence that make a pause. Higher: judges the last words later, and notices fewer stops. */
  settleFrames: 25,

  // Checking a recitation

  /**
   * When a place is found inside an ayah, how many sounds before it are judged as the ayah's beginning: a multiple of
   * that beginning's length. Higher: also judges one that was said twice. 0: judges none.
   */
  backfillRatio: 1.5,
  /**
   * Distance up to which a place is taken at the end, if none was found before. Higher: judges more short recitations,
   * some at a wrong place. 0: judges them in an expected passage only.
   */
  stopAlignDistance: 0.35,
  /** Cost of a jump out of the passage, on top of `jumpCost`. Higher: notices later that the reciter left it. */
  outsideJumpCost: 0,
  /** Sounds that must follow a left out ayah before it is noticed. Higher: notices it later. 0: never. */
  skipMinChars: 10,
  /** Distance up to which these fit the ayah after it. Higher: notices more, also where none was left out. */
  skipMaxDistance: 0.35,
  /** Distance by which they must fit it better than the left out one. Higher: notices fewer. */
  skipMargin: 0.25,
  /** Share of these sounds, from the first one on, that needn't fit. Higher: notices more. */
  skipMaxHead: 0.1,
  /** Last words of an ayah: a reciter who pauses among them left out the rest. Higher: more are left out. 0: none. */
  anchorAyahEnd: 2,
};

/** Heard sounds that are kept, for searches and to judge what was said before the place was found. */
export const BUFFER_CAP = 1000;

// The rest describes the model. It only changes with a new one.

/** Samples a second. */
export const SAMPLE_RATE = 16_000;

/** A feature frame: 80 mel bands of 25 ms of sound, every 10 ms. Lengths are in samples. */
export const FBANK_BINS = 80;
export const FRAME_LENGTH = 400;
export const FRAME_SHIFT = 160;

/** The feature frames that the model hears in a run, and how many further the next run begins. */
export const ZIPFORMER_T = 61;
export const ZIPFORMER_HOP = 48;
/** The sounds it tells apart, and the blank. */
export const ZIPFORMER_VOCAB = 251;
/** Its answers in a second: the frames of `DEFAULT_CONFIG`. */
export const CTC_HZ = 25;
