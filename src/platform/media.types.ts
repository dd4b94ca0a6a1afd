import type { NowPlayingCommand } from '@/core/player/commands';
import type { NowPlayingInfo } from '@/core/player/now-playing';
import type { SystemMove } from '@/core/player/playback-follower';

export type MediaEvents = {
  /** Called once for each source, when it can play. */
  ready(durationMs: number): void;
  /** Called each time the source has played to its end. */
  ended(): void;
  /** Called once if the source can't be played. */
  failed(reason: string): void;
  /** Called when the player starts or pauses, for any reason. Loading is neither. */
  sounds(now: boolean): void;
};

/** A player for long recitations, which continues while the screen is off, and shows on the lock screen. */
export type MediaPlayer = {
  load(address: string): void;
  play(): void;
  pause(): void;
  seek(ms: number): Promise<void>;
  /** Keeps the pitch. Call it again for each source. */
  setRate(rate: number): void;
  unload(): void;
  positionMs(): number;
  release(): void;
};

export type OpenMedia = (notify: MediaEvents) => MediaPlayer;

/** Shows on the lock screen what is playing. Null clears it. */
export type PublishNowPlaying = (info: NowPlayingInfo | null) => void;

export type OnNowPlayingCommand = (run: (command: NowPlayingCommand) => void) => () => void;

/** Keeps the app running in a pause between two sounds. Notifies if a call or another app's sound comes in it. */
export type StayAwake = (awake: boolean, onSystemMove: (move: SystemMove) => void) => void;
