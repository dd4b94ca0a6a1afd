/** Plays one sound at a time. After a `load` only its own handlers are called, after a `stop` none. */
export type MediaPlayerPort = {
  load(address: string, handlers: MediaHandlers): void;
  /** Also plays again after the end, from where `seek` went. */
  play(): void;
  pause(): void;
  /** Before the sound is ready, this is where it begins. */
  seek(ms: number): void;
  /** Keeps the pitch. */
  setRate(rate: number): void;
  stop(): void;
  /** Null until the sound is ready. During a seek, its target. */
  position(): number | null;
  release(): void;
};

export type MediaHandlers = {
  onReady?(durationMs: number): void;
  /** Called once each time the sound reaches its end. */
  onEnded(): void;
  onError(reason: string): void;
};

export type TimersPort = {
  set(run: () => void, ms: number): number;
  clear(timer: number): void;
};
