import { type AyahCue, ayahAtMs, type PackFiles } from '@/core/content/packs';
import type { QuranPack } from '@/core/content/terms';
import { log } from '@/core/document/log';
import { clamp } from '@/core/numbers';
import { type Opening, type OpeningMode, openingsOf } from './openings';
import type { MediaPlayerPort, TimersPort } from './ports';
import { jumpedTo, shownAyah, shownWord } from './shown-place';
import type { PlayerState } from './state';
import { PlaybackTicker } from './timers';
import { type TimedPack, TranslationPlayer } from './translation-player';

export type PlayerPack = TimedPack & {
  meta: Pick<QuranPack, 'kind' | 'leadMs'>;
  /** The files of what is said before a surah, if they aren't the pack's own. */
  preludes?: PackFiles;
};

export type SurahPlayerPorts = { voice: MediaPlayerPort; translation: MediaPlayerPort; timers: TimersPort };

type SurahHandlers = {
  rate(): number;
  onChange(change: Partial<PlayerState>): void;
  onError(reason: string): void;
  onPosition(position: Pick<PlayerState, 'ayah' | 'word' | 'positionMs'>): void;
  /** The lock screen moved the sound to another ayah, without asking the app. */
  onOutsideJump(): void;
  /** Called after each ayah but the last, and its translation. Returns true if it paused or moved the sound. */
  onAyahEnd(ayah: number): boolean;
  onSurahEnd(): void;
  /** Whether the sound will simply go on after an ayah. */
  goesOnAfter(ayah: number): boolean;
};

/** How often to check whether a sound has started. */
const POLL_MS = 50;
/** How far from its end a sound counts as ended. */
const END_MS = 500;

/**
 * Plays one surah: what is said before it, then its ayahs, each followed by its translation if there is one. Reports
 * which ayah and word are heard; what to do at the end of an ayah or of the surah is up to the handlers.
 */
export class SurahPlayer {
  cues: readonly AyahCue[] = [];
  /** The last ayah whose end was handled. */
  finishedAyah = 0;
  private surah = 0;
  private isPlaying = false;
  private durationMs = 0;
  private followsWords = false;
  private readonly translation: TranslationPlayer;
  private readonly ticker: PlaybackTicker;

  constructor(
    private readonly ports: SurahPlayerPorts,
    private readonly pack: PlayerPack,
    private readonly handlers: SurahHandlers,
  ) {
    this.translation = new TranslationPlayer(ports.translation, () => this.endTranslation());
    this.ticker = new PlaybackTicker(ports.timers, () => this.tick(), handlers.rate);
  }

  /** Makes a surah the current one, and returns the ayah to start at. `open` then plays it. */
  select(surah: number, ayah: number): number {
    this.ticker.stop();
    this.translation.unload();
    this.surah = surah;
    this.durationMs = 0;
    this.cues = this.pack.timings.cues(surah);
    const start = this.clampAyah(ayah);
    this.finishedAyah = start - 1;
    return start;
  }

  open(ayah: number, mode: OpeningMode) {
    const files = this.pack.preludes ?? this.pack.files;
    this.playOpenings(openingsOf(files, this.surah, ayah, mode), ayah);
  }

  private playOpenings([opening, ...rest]: readonly Opening[], ayah: number) {
    if (!opening) return this.playFrom(ayah);
    const { which, address } = opening;
    const { voice } = this.ports;
    this.handlers.onChange({
      status: 'playing',
      prelude: which,
      word: 0,
      positionMs: 0,
      durationMs: 0,
      gap: false,
    });
    voice.load(address, {
      onEnded: () => this.playOpenings(rest, ayah),
      onError: (reason) => {
        log('quran-prelude-error', { which, reason });
        this.playOpenings(rest, ayah);
      },
    });
    voice.setRate(this.handlers.rate());
    this.play();
  }

  /** Loads the surah's file and plays it from an ayah on. */
  playFrom(ayah: number) {
    const { surah, handlers } = this;
    const { voice } = this.ports;
    handlers.onChange({ status: 'loading', prelude: null });
    voice.load(this.pack.files.url(surah), {
      onReady: (durationMs) => {
        this.durationMs = durationMs;
        handlers.onChange({ durationMs });
        this.ticker.refresh();
      },
      onEnded: () => this.endFile(),
      onError: (reason) => {
        this.suspend(); // its translation may be speaking
        log('quran-error', { surah, reason });
        handlers.onError(reason);
      },
    });
    voice.setRate(handlers.rate());
    if (this.startOf(ayah) > 0) voice.seek(this.startOf(ayah));
    this.play();
    log('quran-play', { surah, ayah });
    handlers.onChange({ status: 'playing' });
    this.ticker.start();
    this.loadTranslation();
  }

  // Control

  play() {
    this.isPlaying = true;
    if (this.translation.ayah) this.translation.resume();
    else this.ports.voice.play();
    this.ticker.refresh();
  }

  pause() {
    this.isPlaying = false;
    if (this.translation.ayah) this.translation.pause();
    else this.ports.voice.pause();
  }

  /** Call this before `seek`: the ayahs before this one count as finished, and a translation that is heard ends. */
  finishBefore(ayah: number) {
    if (this.translation.ayah) this.silenceTranslation();
    this.finishedAyah = ayah - 1;
  }

  seek(ms: number, plays: boolean) {
    this.ports.voice.seek(ms);
    if (plays) this.play();
    this.ticker.start();
  }

  /** Pauses at the end of what can be played. Only another `select` goes on from there. */
  suspend() {
    this.isPlaying = false;
    this.ticker.stop();
    this.translation.unload();
    this.ports.voice.pause();
  }

  stop() {
    this.isPlaying = false;
    this.ticker.stop();
    this.translation.unload();
    this.ports.voice.stop();
  }

  release() {
    this.ports.voice.release();
    this.ports.translation.release();
  }

  setRate(rate: number) {
    this.ports.voice.setRate(rate);
    this.translation.setRate(rate);
  }

  followWords(follows: boolean) {
    this.followsWords = follows;
    this.ticker.refresh();
  }

  setTranslation(pack: TimedPack) {
    this.translation.pack = pack;
  }

  loadTranslation() {
    this.translation.load(this.surah, this.handlers.rate());
  }

  // Times

  clampAyah = (ayah: number) => clamp(ayah, 1, Math.max(this.cues.length, 1));
  /** The first ayah starts with its file, whatever its cue says. */
  startOf = (ayah: number) => (ayah > 1 ? (this.cues[ayah - 1]?.startMs ?? 0) : 0);
  ayahAt = (ms: number) => Math.max(ayahAtMs(this.cues, ms), 1);
  /** Null until the file is ready. */
  position = () => this.ports.voice.position();

  /** After the end: the first ayah, unless the lock screen has moved the sound back. */
  get ayahToReplay() {
    const at = this.position() ?? 0;
    return at < this.lengthMs - END_MS ? this.ayahAt(at) : 1;
  }

  get lengthMs() {
    return this.durationMs || (this.cues.at(-1)?.endMs ?? 0);
  }

  // Following the sound

  private tick() {
    if (!this.isPlaying) return;
    const { cues, handlers, translation, ticker } = this;
    if (translation.ayah) {
      const left = translation.remainingMs();
      if (left <= 0) this.endTranslation();
      else ticker.tickWithin(left);
      return;
    }
    const at = this.position();
    if (!this.durationMs || at === null) return ticker.tickWithin(POLL_MS);
    const jumped = jumpedTo({ cues, at, playing: this.finishedAyah + 1 });
    if (jumped) {
      this.finishBefore(jumped);
      handlers.onOutsideJump();
    }
    // The last ayah ends with its file.
    while (this.finishedAyah + 1 < cues.length && at >= cues[this.finishedAyah].endMs) {
      this.finishedAyah += 1;
      if (translation.canPlay(this.finishedAyah)) return this.startTranslation(this.finishedAyah);
      if (handlers.onAyahEnd(this.finishedAyah)) return;
    }
    const playing = this.finishedAyah + 1;
    const { leadMs } = this.pack.meta;
    const follows = () => !translation.canPlay(playing) && handlers.goesOnAfter(playing);
    const ayah = shownAyah({ cues, at, playing }, leadMs, follows);
    const word = this.wordAt(ayah, at);
    const next = cues[playing];
    if (next) {
      ticker.tickWithin(cues[playing - 1].endMs - at);
      ticker.tickWithin(next.startMs - leadMs - at);
    }
    handlers.onPosition({ ayah, word, positionMs: at });
  }

  private wordAt(ayah: number, at: number): number {
    if (!this.followsWords || !ayah) return 0;
    const words = this.pack.timings.words(this.surah, ayah);
    const { word, dueIn } = shownWord(words, at, this.handlers.rate());
    this.ticker.tickWithin(dueIn);
    return word;
  }

  private endFile() {
    const last = this.cues.length;
    const wasFinished = this.finishedAyah >= last;
    this.finishedAyah = last;
    if (!wasFinished && this.translation.canPlay(last)) this.startTranslation(last);
    else this.endSurah();
  }

  private endSurah() {
    this.ticker.stop();
    this.handlers.onSurahEnd();
  }

  private startTranslation(ayah: number) {
    this.ports.voice.pause();
    this.translation.play(ayah);
    const positionMs = this.cues[ayah - 1].endMs;
    this.handlers.onChange({ ayah, word: 0, positionMs, voice: 'translation' });
  }

  private endTranslation() {
    const { ayah } = this.translation;
    this.silenceTranslation();
    if (ayah === this.cues.length) this.endSurah();
    else if (!this.handlers.onAyahEnd(ayah) && this.isPlaying) this.play();
  }

  private silenceTranslation() {
    this.translation.silence();
    this.handlers.onChange({ voice: this.pack.meta.kind });
  }
}
