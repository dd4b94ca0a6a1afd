import type { AyahCue, PackFiles } from '@/core/content/packs';
import { log } from '@/core/document/log';
import type { MediaPlayerPort } from './ports';
import type { Timings } from './timings';

export type TimedPack = { timings: Timings; files: PackFiles };

/** Plays the translation of single ayahs, out of one file for the whole surah. */
export class TranslationPlayer {
  /** The ayah whose translation is playing or paused, or 0. */
  ayah = 0;
  pack: TimedPack | null = null;
  private cues: readonly AyahCue[] = [];
  private isReady = false;
  /** The surah whose file was missing at the last try, or 0. */
  private missingSurah = 0;

  constructor(
    private readonly media: MediaPlayerPort,
    /** Called when the translation of an ayah has ended or failed. */
    private readonly onEnd: () => void,
  ) {}

  /** Loads the translation of a surah, unless it is loaded. If it isn't on the phone yet, call this again later. */
  load(surah: number, rate: number) {
    if (!this.pack || this.cues.length) return;
    const { timings, files } = this.pack;
    const wasMissing = this.missingSurah === surah;
    this.missingSurah = files.has(surah) ? 0 : surah;
    if (this.missingSurah && !wasMissing) log('quran-translation-missing', { pack: timings.id, surah });
    if (this.missingSurah) return;
    this.cues = timings.cues(surah);
    this.media.load(files.url(surah), {
      onReady: () => {
        this.isReady = true;
      },
      onEnded: () => this.ayah && this.onEnd(),
      onError: (reason) => {
        log('quran-translation-error', { pack: timings.id, surah, reason });
        this.isReady = false;
        if (this.ayah) this.onEnd();
      },
    });
    this.media.setRate(rate);
  }

  /** Stops, so that the next `load` can take another surah. */
  unload() {
    this.ayah = 0;
    this.isReady = false;
    this.cues = [];
    this.media.stop();
  }

  canPlay = (ayah: number) => this.isReady && this.cues[ayah - 1] !== undefined;

  play(ayah: number) {
    this.ayah = ayah;
    this.media.seek(this.cues[ayah - 1].startMs);
    this.media.play();
  }

  /** What is left of the current translation, in milliseconds at normal speed. */
  remainingMs(): number {
    const at = this.media.position();
    return at === null ? Number.POSITIVE_INFINITY : this.cues[this.ayah - 1].endMs - at;
  }

  silence() {
    this.media.pause();
    this.ayah = 0;
  }

  pause = () => this.media.pause();
  resume = () => this.media.play();
  setRate = (rate: number) => this.isReady && this.media.setRate(rate);
}
