import type { AyahCue } from '@/core/content/packs';
import { clamp } from '@/core/numbers';
import { PAGE_STARTS, pageOf, sajdahAt } from '@/core/quran/units';
import type { PlayerOptions, PlayerState } from './state';

/** A finished ayah, and the choices of the user that apply to it. */
type AyahEnd = Pick<PlayerState, 'surah' | 'reps' | 'sleep'> & {
  ayah: number;
  cues: readonly AyahCue[];
  options: PlayerOptions;
  /** The ayah after which to stop, or 0. */
  stopAfter: number;
  /** The last ayah of a playlist's current part, or 0. */
  partEnd: number;
};

type AfterAyah = {
  repeatFinished?: boolean;
} & (
  | { action: 'go on' | 'next part' }
  | { action: 'pause'; reason: 'stop' | 'sleep' | 'sajdah'; sajdah: boolean }
  | { action: 'go to'; ayah: number; quietMs: number; isRepeat: boolean }
);

/** Decides what follows an ayah. What goes first: a planned stop, sleep, a prostration, a repeat, a silence. */
export function afterAyah(end: AyahEnd): AfterAyah {
  const { surah, ayah, reps, sleep, cues, options, stopAfter, partEnd } = end;
  const { rate, repeatCount } = options;
  const last = cues.length;
  const sajdah = options.pauseAtSajdah && sajdahAt(surah, ayah) !== undefined;
  if (stopAfter > 0 && ayah >= Math.min(stopAfter, last)) return { action: 'pause', reason: 'stop', sajdah };
  if (sleep?.kind === 'page' && endsPage(surah, ayah, last))
    return { action: 'pause', reason: 'sleep', sajdah: false };
  if (sajdah) return { action: 'pause', reason: 'sajdah', sajdah };

  const quiet = quietMs(options.pauseAfterMs, rate, cues[ayah - 1]);
  const passage = passageAt(options, surah, ayah, last);
  const passageEnded = passage?.to === ayah;
  if (passageEnded && (repeatCount === 0 || reps + 1 < repeatCount)) {
    const { from, to } = passage;
    const between = quietMs(options.passageGapMs, rate, cues[from - 1], cues[to - 1]);
    return { action: 'go to', ayah: from, quietMs: between || quiet, isRepeat: true };
  }
  const repeats = passage !== null && !passageEnded;
  // The end of a surah moves a playlist on by itself.
  if (ayah === last) return { action: 'go on', repeatFinished: passageEnded };
  if (partEnd > 0 && ayah >= partEnd && !repeats)
    return { action: 'next part', repeatFinished: passageEnded };
  if (!quiet) return { action: 'go on', repeatFinished: passageEnded };
  return { action: 'go to', ayah: ayah + 1, quietMs: quiet, isRepeat: false, repeatFinished: passageEnded };
}

type Passage = { from: number; to: number };

/** Returns which ayahs of the surah are on the same page as `ayah`. */
export function pageSpanInSurah(surah: number, ayah: number, ayahCount: number): Passage {
  const page = pageOf(surah, ayah);
  const [firstSurah, first] = PAGE_STARTS[page - 1];
  const [nextSurah, next] = PAGE_STARTS[page] ?? [];
  const within = (place: number) => clamp(place, 1, ayahCount);
  return {
    from: within(firstSurah === surah ? first : 1),
    to: within(nextSurah === surah && next ? next - 1 : ayahCount),
  };
}

/** Returns the passage that repeats around an ayah, or null. `count` is the surah's number of ayahs. */
function passageAt(
  { repeat, range }: PlayerOptions,
  surah: number,
  ayah: number,
  count: number,
): Passage | null {
  const within = (place: number) => clamp(place, 1, count);
  switch (repeat) {
    case 'ayah':
      return { from: ayah, to: ayah };
    case 'surah':
      return { from: 1, to: count };
    case 'range':
      if (range?.surah !== surah) return null;
      return { from: within(range.from), to: within(range.to) };
    case 'page':
      return pageSpanInSurah(surah, ayah, count);
    default:
      return null;
  }
}

/** A silence that is as long as the sound before it lasts at least this long. */
const SHORTEST_MS = 500;

/** Returns the length of a silence. A negative `ms` means as long as the sound from the `first` cue to the `last`. */
export function quietMs(ms: number, rate: number, first?: AyahCue, last = first): number {
  if (ms >= 0) return ms;
  return first && last ? Math.max(SHORTEST_MS, (last.endMs - first.startMs) / (rate || 1)) : 0;
}

/** Whether an ayah is the last of its page, which may hold several surahs. */
function endsPage(surah: number, ayah: number, count: number) {
  const page = pageOf(surah, ayah);
  if (ayah < count) return pageOf(surah, ayah + 1) !== page;
  return surah === 114 || pageOf(surah + 1, 1) !== page;
}
