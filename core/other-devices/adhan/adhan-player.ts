import { DUA_RECORDING } from '@/core/adhan/recordings';
import type { AdhanStyle } from '@/core/document/terms';
import type { FardPrayer } from '@/core/prayer/terms';
import { styleRecording } from './style-recordings';

// Plays the adhan on a TV or another screen in a room, and silences its other sounds meanwhile.

export type AdhanPlayerPorts = {
  media: {
    pauseOthers(told: (result: { paused: unknown }) => void): void;
    resumePaused(told: (result: unknown) => void): void;
  };
  audio: {
    play(file: string, on: AudioEvents, volume: number): void;
    stop(): void;
    position(): number;
  };
};
type AudioEvents = { onStarted(): void; onEnded(): void; onError(reason: string): void };

export type AdhanPlayerEvents = {
  onPlaying(paused: unknown): void;
  onDua?(reciting: boolean): void;
  onDuaRecited?(reason?: string): void;
  onFinished(outcome: 'ended' | 'stopped' | 'failed', reason?: string): void;
};

export type AdhanPlayOptions = { volume?: number; style?: AdhanStyle; dua?: 'play' | 'show' | 'off' };
type Log = (event: string, detail?: object) => void;

export class AdhanPlayer {
  /** Grows with each adhan, so that late answers to an earlier one are ignored. */
  private plays = 0;
  private events: AdhanPlayerEvents | null = null;
  private on: 'adhan' | 'dua' | null = null;
  private reciting = false;

  constructor(
    private readonly ports: AdhanPlayerPorts,
    private readonly log: Log,
  ) {}

  get playing() {
    return this.events !== null;
  }
  get track() {
    return this.on;
  }

  position(): number | null {
    return this.on === 'adhan' || this.reciting ? this.ports.audio.position() : null;
  }

  /** False while another one plays. */
  play(prayer: FardPrayer, events: AdhanPlayerEvents, options: AdhanPlayOptions = {}): boolean {
    if (this.events) return false;
    const { volume = 1, style = 'makkah', dua } = options;
    this.plays += 1;
    const play = this.plays;
    this.events = events;
    this.ports.media.pauseOthers((answer) => {
      this.log('media-pause', answer);
      // Stopped in the meantime: resumes what was silenced for it.
      if (play !== this.plays) return this.resumeOthers();
      events.onPlaying(answer.paused);
      this.on = 'adhan';
      this.sound(play, styleRecording(style, prayer === 'fajr').file, volume, {
        onStarted: () => this.log('adhan-started', { prayer, volume }),
        onEnded: () =>
          dua === 'play' || dua === 'show'
            ? this.beginDua(play, dua === 'play', volume)
            : this.finish('ended'),
        onError: (reason) => this.finish('failed', reason),
      });
    });
    return true;
  }

  stop() {
    if (!this.events) return;
    this.ports.audio.stop();
    this.finish('stopped');
  }

  endDua() {
    if (this.on !== 'dua') return;
    if (this.reciting) this.ports.audio.stop();
    this.finish('ended');
  }

  private beginDua(play: number, reciting: boolean, volume: number) {
    this.log('adhan-complete');
    this.on = 'dua';
    this.reciting = reciting;
    this.events?.onDua?.(reciting);
    if (!reciting) return;
    const recited = (reason?: string) => {
      this.reciting = false;
      this.log(reason ? 'dua-failed' : 'dua-recited', reason ? { reason } : undefined);
      this.events?.onDuaRecited?.(reason);
    };
    this.sound(play, DUA_RECORDING.file, volume, {
      onStarted: () => this.log('dua-started'),
      onEnded: () => recited(),
      onError: recited,
    });
  }

  private sound(play: number, file: string, volume: number, on: AudioEvents) {
    const current = () => play === this.plays;
    const heeded: AudioEvents = {
      onStarted: () => current() && on.onStarted(),
      onEnded: () => current() && on.onEnded(),
      onError: (reason) => current() && on.onError(reason),
    };
    this.ports.audio.play(file, heeded, volume);
  }

  private finish(outcome: 'ended' | 'stopped' | 'failed', reason?: string) {
    const { events } = this;
    const event = `${this.on ?? 'adhan'}-${outcome === 'ended' ? 'complete' : outcome}`;
    this.plays += 1;
    this.events = null;
    this.on = null;
    this.reciting = false;
    this.log(event, reason ? { reason } : undefined);
    this.resumeOthers();
    events?.onFinished(outcome, reason);
  }

  private resumeOthers() {
    this.ports.media.resumePaused((answer) => this.log('media-resume', { answer }));
  }
}

const ADHAN_STALL_SLACK_MS = 120_000;
const DUA_STALL_SLACK_MS = 60_000;
const STALL_FALLBACK_MS = 600_000;

/** A recording that hasn't ended after this long is stuck. */
export const adhanStallLimitMs = ({ cues }: { cues: readonly { endMs: number }[] }) =>
  stallLimit(cues, ADHAN_STALL_SLACK_MS);
export const duaStallLimitMs = () => stallLimit(DUA_RECORDING.lines, DUA_STALL_SLACK_MS);

function stallLimit(spans: readonly { endMs: number }[], slack: number): number {
  const end = Math.max(0, ...spans.map(({ endMs }) => endMs));
  return end > 0 ? end + slack : STALL_FALLBACK_MS;
}
