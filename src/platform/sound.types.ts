export type SoundStatus = {
  /** Ready to play, with a known length. */
  loaded: boolean;
  durationMs: number;
  positionMs: number;
  /** True once, when the sound has ended. */
  finished: boolean;
};

export type Sound = {
  play(): void;
  pause(): void;
  seek(ms: number): Promise<void>;
  /** Stops the sound for good, and all notifications. */
  release(): void;
};

/**
 * Loads a sound, and notifies its state ten times a second while it plays. The source is a required file, a URL, or the
 * name of a notice's sound ("adhan_fajr").
 */
export type OpenSound = (source: number | string, notify: (status: SoundStatus) => void) => Sound;

/**
 * Lets the app play while the phone is silenced or the app is in the background, and pause other apps. Runs only once;
 * `failed` is called if the phone refuses.
 */
export type EnsureAudioMode = (failed: (error: unknown) => void) => void;
