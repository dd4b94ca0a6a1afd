/** One sound at a time. After a load only that load's handlers are told, after a stop none. */
export type MediaPlayerPort = {
  load(address: string, handlers: MediaHandlers): void;
  /** Also after the end, from where a seek has gone. */
  play(): void;
  pause(): void;
  /** Before the sound is ready it is kept until then. */
  seek(ms: number): void;
  /** The pitch stays. */
  setRate(rate: number): void;
  stop(): void;
  /** Null until the sound is ready; during a seek, where it goes. */
  position(): number | null;
  release(): void;
};

export type MediaHandlers = {
  onReady?(durationMs: number): void;
  /** Once each time that the sound has run to its end. */
  onEnded(): void;
  onError(reason: string): void;
};

export type TimersPort = {
  set(run: () => void, ms: number): number;
  clear(timer: number): void;
};
