export type SoundStatus = {
  /** Ready to play, with its length known. */
  loaded: boolean;
  durationMs: number;
  positionMs: number;
  /** Told once, when the sound has come to its end. */
  finished: boolean;
};

export type Sound = {
  play(): void;
  pause(): void;
  seek(ms: number): Promise<void>;
  /** Ends it for good; nothing is told any more. */
  release(): void;
};

/**
 * Loads a sound and tells its state ten times a second while it plays. The source is a required file, an address,
 * or the bare name of a sound that notices ring with ("adhan_fajr").
 */
export type OpenSound = (source: number | string, notify: (status: SoundStatus) => void) => Sound;

/**
 * Lets the app's sounds be heard while the phone is on silent or the app is left, in the place of other apps' sounds.
 * Asked for once in a run; `failed` is told when the phone refuses.
 */
export type EnsureAudioMode = (failed: (error: unknown) => void) => void;
