import type { AyahCue, PackFiles } from '@/core/content/packs';
import { log } from '@/core/document/log';
import type { MediaPlayerPort } from '@/core/player/ports';
import type { Timings } from '@/core/player/timings';

export type PlayedPack = { timings: Timings; files: PackFiles };

/** Says the translation of each ayah after its recitation, out of one file for the whole surah. */
export class TranslationPlayer {
  /** The ayah whose translation sounds, or 0. */
  ayah = 0;
  pack: PlayedPack | null = null;
  private cues: readonly AyahCue[] = [];
  private ready = false;
  /** The surah that had no file when last looked for, or 0. */
  private missing = 0;

  constructor(
    private readonly media: MediaPlayerPort,
    /** Told when a translation was said, or has failed. */
    private readonly said: () => void,
  ) {}

  /** Loads the translation of a surah, unless it is loaded. What isn't on the phone yet can be tried again. */
  load(surah: number, rate: number) {
    if (!this.pack || this.cues.length) return;
    const { timings, files } = this.pack;
    const wasMissing = this.missing === surah;
    this.missing = files.has(surah) ? 0 : surah;
    if (this.missing && !wasMissing) log('quran-translation-missing', { pack: timings.id, surah });
    if (this.missing) return;
    this.cues = timings.cues(surah);
    this.media.load(files.url(surah), {
      onReady: () => {
        this.ready = true;
      },
      onEnded: () => this.ayah && this.said(),
      onError: (reason) => {
        log('quran-translation-error', { pack: timings.id, surah, reason });
        this.ready = false;
        if (this.ayah) this.said();
      },
    });
    this.media.setRate(rate);
  }

  /** Gives the surah up; the next one is loaded anew. */
  drop() {
    this.ayah = 0;
    this.ready = false;
    this.cues = [];
    this.media.stop();
  }

  can = (ayah: number) => this.ready && this.cues[ayah - 1] !== undefined;

  say(ayah: number) {
    this.ayah = ayah;
    this.media.seek(this.cues[ayah - 1].startMs);
    this.media.play();
  }

  /** How long the present translation still lasts, in its own time. */
  left(): number {
    const at = this.media.position();
    return at === null ? Number.POSITIVE_INFINITY : this.cues[this.ayah - 1].endMs - at;
  }

  silence() {
    this.media.pause();
    this.ayah = 0;
  }

  pause = () => this.media.pause();
  resume = () => this.media.play();
  setRate = (rate: number) => this.ready && this.media.setRate(rate);
}
