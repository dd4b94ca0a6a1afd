/** Every tunable number of the recogniser. Frames are model output frames, 25 a second; costs count edits. */
export type Config = { readonly [Key in keyof typeof DEFAULT_CONFIG]: number };

export const DEFAULT_CONFIG = {
  // Following a reciter through a surah
  jumpCost: 12,
  repeatCost: 10,
  skipCost: 4,

  // Judging words
  commitDwell: 6,
  okDistance: 0.15,
  unsureDistance: 0.4,
  minHeardFraction: 0.34,
  minMargin: 0.35,

  // Noticing that the reciter is elsewhere
  lostWindow: 120,
  lostRate: 0.35,
  holdWindow: 30,
  holdRate: 0.45,

  // Finding the place
  searchMinChars: 12,
  searchQueryChars: 250,
  searchDecisiveDistance: 0.35,
  searchDecisiveMargin: 0.1,
  searchEveryFrames: 25,
  searchEveryChars: 12,
  locateFailedFrames: 375,

  // Moving to another surah
  relocateEveryFrames: 37,
  relocateQueryChars: 100,
  relocateMaxDistance: 0.3,
  relocateRateMargin: 0.12,

  // Pauses
  idleFrames: 200,
  maxStruggles: 3,
  settleFrames: 25,

  // Checking an expected passage; 0 switches each of these off
  backfillRatio: 1.5,
  stopAlignDistance: 0.35,
  outsideJumpCost: 0,
  skipMinChars: 10,
  skipMaxDistance: 0.35,
  skipMargin: 0.25,
  skipMaxHead: 0.1,
  anchorAyahEnd: 2,
};

/** Heard characters that are kept for searching. */
export const BUFFER_CAP = 1000;

export const SAMPLE_RATE = 16_000;
/** Features: 80 mel bands of 25 ms of sound, every 10 ms. */
export const FBANK_BINS = 80;
export const FRAME_LENGTH = 400;
export const FRAME_SHIFT = 160;

/** The model hears 61 feature frames at a time, 48 further each time, and answers with 25 frames a second. */
export const ZIPFORMER_T = 61;
export const ZIPFORMER_HOP = 48;
export const ZIPFORMER_VOCAB = 251;
export const CTC_HZ = 25;
