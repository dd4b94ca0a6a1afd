import { isRunning, type PackDownloads } from '@/core/content/pack-downloads';
import { type AyahCue, ayahAtMs, type PackFiles, type WordTimeline, wordAt } from '@/core/content/packs';
import type { QuranPack } from '@/core/content/terms';
import { log } from '@/core/document/log';
import { clamp } from '@/core/numbers';
import type { MediaPlayerPort, TimersPort } from './ports';
import { SingleTimer } from './timers';
import type { Timings } from './timings';

export type Recital = {
  status: 'idle' | 'fetching' | 'playing';
  /** What is recited: "2:255" for ayahs from there on, "2:255@3" for words; empty when idle. */
  key: string;
  /** The ayah that is heard, and its word (0 for none). */
  word: { ayah: number; word: number } | null;
  /** Whether the last request failed. */
  failed: boolean;
};

const NO_RECITAL: Recital = { status: 'idle', key: '', word: null, failed: false };

type RecitalPorts = {
  /** The chosen reciter. */
  pack(): QuranPack;
  files(pack: QuranPack): PackFiles;
  downloads: Pick<PackDownloads, 'add' | 'progress' | 'forget'>;
  timings: { read(pack: string): Timings | null; open(pack: string): Promise<boolean> };
  media(): MediaPlayerPort;
  timers: TimersPort;
  /** Stops the app's other sounds. Called before each recital. */
  silenceOthers(): void;
  notify(recital: Recital): void;
};

type Span = { surah: number; from: number; to: number };

const TICK_MS = 50;
/** How early ayah and word are shown. */
const LEAD_MS = 250;
/** How long the last word may fade out. */
const TAIL_MS = 120;

export const recitalKey = (surah: number, ayah: number) => `${surah}:${ayah}`;

/** Plays a few ayahs or words out of a surah's file. Works apart from the main player, and only from the phone. */
export class AyahRecite {
  recital = NO_RECITAL;
  private pending: Span | null = null;
  private media: MediaPlayerPort | null = null;
  private readonly timer: SingleTimer;

  constructor(private readonly ports: RecitalPorts) {
    this.timer = new SingleTimer(ports.timers);
  }

  async play(surah: number, from: number, to: number) {
    this.stop();
    const span = { surah, from, to };
    const { ports } = this;
    const pack = ports.pack();
    this.pending = span;
    this.notify({ status: 'fetching', key: recitalKey(surah, from), failed: false });
    if (!ports.timings.read(pack.id) && !(await ports.timings.open(pack.id)))
      return this.fail(span, 'no timings');
    if (this.pending !== span) return;
    if (ports.files(pack).has(surah)) this.recite(span);
    else ports.downloads.add(pack, [surah]);
  }

  toggle(surah: number, from: number, to: number) {
    if (this.recital.status !== 'idle' && this.recital.key === recitalKey(surah, from)) this.stop();
    else void this.play(surah, from, to);
  }

  /** Call this whenever a download has progressed or stopped. */
  downloadMoved() {
    const span = this.pending;
    const pack = this.ports.pack();
    if (!span || !this.ports.timings.read(pack.id)) return;
    const progress = this.ports.downloads.progress(pack.id);
    if (this.ports.files(pack).has(span.surah)) this.recite(span);
    else if (!isRunning(progress) && progress.status !== 'idle') this.fail(span, progress.status);
  }

  /** Downloads what `sayWords` needs. */
  prepare(surah: number) {
    const { files, downloads, timings, pack } = this.ports;
    if (!files(pack()).has(surah)) downloads.add(pack(), [surah]);
    void timings.open(pack().id);
  }

  /**
   * Plays some words of an ayah, counted from 0 with the signs of its text. Returns false if it can't: the caller may
   * play the whole ayah instead.
   */
  sayWords(surah: number, ayah: number, fromWord: number, count: number): boolean {
    const { ports } = this;
    const pack = ports.pack();
    const timings = ports.timings.read(pack.id);
    const cue = timings?.cues(surah)[ayah - 1];
    const words = timings?.words(surah, ayah) ?? [];
    if (!ports.files(pack).has(surah) || !cue || !words.length) {
      this.prepare(surah); // for the next time
      return false;
    }
    const { startMs, endMs } = wordSpan(words, cue, fromWord + 1, fromWord + count);
    this.stop();
    log('talqin', { surah, ayah, fromWord, count });
    this.playSpan(surah, startMs, endMs + TAIL_MS);
    this.notify({ status: 'playing', key: `${recitalKey(surah, ayah)}@${fromWord}` });
    return true;
  }

  stop() {
    this.pending = null;
    this.timer.clear();
    this.media?.release();
    this.media = null;
    if (this.recital.status !== 'idle') this.notify({ ...NO_RECITAL, failed: this.recital.failed });
  }

  private recite({ surah, from, to }: Span) {
    this.pending = null;
    const timings = this.ports.timings.read(this.ports.pack().id);
    const cues = timings?.cues(surah) ?? [];
    const first = cues[from - 1];
    if (!timings || !first) return this.fail({ surah, from, to }, 'no cue');
    const last = cues[to - 1] ?? first;
    log('ayah-recite', { surah, from, to });
    this.playSpan(surah, first.startMs, last.endMs, (at) => {
      const ahead = at + LEAD_MS;
      const ayah = Math.max(ayahAtMs(cues.slice(0, to), ahead), from);
      const word = wordAt(timings.words(surah, ayah), ahead);
      const now = this.recital.word;
      if (now?.ayah !== ayah || now.word !== word) this.notify({ word: { ayah, word } });
    });
    this.notify({ status: 'playing', key: recitalKey(surah, from) });
  }

  private playSpan(surah: number, startMs: number, endMs: number, follow: (at: number) => void = () => {}) {
    const { ports } = this;
    ports.silenceOthers();
    const media = ports.media();
    this.media = media;
    media.load(ports.files(ports.pack()).url(surah), {
      onEnded: () => this.stop(),
      onError: (reason) => {
        log('ayah-recite-failed', { surah, reason });
        ports.downloads.forget(ports.pack(), surah); // the next try downloads it again
        this.stop();
        this.notify({ failed: true });
      },
    });
    media.seek(startMs);
    media.play();
    const tick = () => {
      const at = media.position();
      if (at !== null && at >= endMs) return this.stop();
      if (at !== null) follow(at);
      this.timer.set(tick, TICK_MS);
    };
    this.timer.set(tick, TICK_MS);
  }

  private fail(span: Span, why: string) {
    log('ayah-recite-failed', { ...span, why });
    if (this.pending && this.pending !== span) return;
    this.stop();
    this.notify({ failed: true });
  }

  private notify(change: Partial<Recital>) {
    this.recital = { ...this.recital, ...change };
    this.ports.notify(this.recital);
  }
}

/** Returns when the words `first` to `last` start and end. Signs among them have no time of their own. */
export function wordSpan(words: WordTimeline, cue: AyahCue, first: number, last: number) {
  const said = words.map(([, word]) => word);
  const [least, most] = [Math.min(...said), Math.max(...said)];
  const from = clamp(first, least, most);
  const to = clamp(last, from, most);
  const start = Math.max(
    words.findIndex(([, word]) => word >= from),
    0,
  );
  const end = words.findIndex(([, word], at) => at > start && (word > to || word < from));
  return { startMs: words[start][0], endMs: end < 0 ? cue.endMs : words[end][0] };
}
