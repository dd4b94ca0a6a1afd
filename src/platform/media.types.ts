import type { NowPlayingCommand } from '@/core/player/commands';
import type { NowPlayingInfo } from '@/core/player/now-playing';

export type MediaEvents = {
  /** Once for each source, when it can play. */
  ready(durationMs: number): void;
  /** Once each time that the source has run to its end. */
  ended(): void;
  /** Once for a source that can't be played. */
  failed(reason: string): void;
  /** Whether it sounds, whoever wanted it so. A player that waits for its file counts as sounding. */
  sounds(now: boolean): void;
};

/** A player for long recitations: one source after the other, on with the screen off, known to the lock screen. */
export type Media = {
  load(address: string): void;
  play(): void;
  pause(): void;
  seek(ms: number): Promise<void>;
  /** With the pitch as it was. Each source wants to be told anew. */
  setRate(rate: number): void;
  unload(): void;
  positionMs(): number;
  release(): void;
};

export type OpenMedia = (notify: MediaEvents) => Media;

/** Shows what plays where the system has a place for it; null clears it. */
export type PublishNowPlaying = (info: NowPlayingInfo | null) => void;

export type OnNowPlayingCommand = (run: (command: NowPlayingCommand) => void) => () => void;

/** Keeps the phone from putting the app to sleep in a silence between two sounds. */
export type StayAwake = (awake: boolean) => void;
