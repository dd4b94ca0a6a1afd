import type { AyahCue } from '@/core/content/packs';
import { clamp } from '@/core/numbers';
import type { PlayerOptions, PlayerState } from '@/core/player/state';
import { PAGE_STARTS, pageOf, sajdahAt } from '@/core/quran/units';

/** An ayah that has been said, and what was asked for. */
type AyahEnd = Pick<PlayerState, 'surah' | 'reps' | 'sleep'> & {
  ayah: number;
  cues: readonly AyahCue[];
  options: PlayerOptions;
  /** The ayah after which to stop, or 0. */
  stopAfter: number;
  /** The last ayah of a playlist's present part, or 0. */
  until: number;
};

type AfterAyah = {
  /** The passage was heard as often as was wanted. */
  repeated?: boolean;
} & (
  | { does: 'go on' | 'next part' }
  | { does: 'pause'; for: 'stop' | 'sleep' | 'sajdah'; sajdah: boolean }
  | { does: 'go to'; ayah: number; quietMs: number; again: boolean }
);

/** What comes after an ayah: the most pressing of all that was asked for. */
export function afterAyah(end: AyahEnd): AfterAyah {
  const { surah, ayah, reps, sleep, cues, options, stopAfter, until } = end;
  const { rate, repeatCount } = options;
  const last = cues.length;
  const sajdah = options.pauseAtSajdah && sajdahAt(surah, ayah) !== undefined;
  if (stopAfter > 0 && ayah >= Math.min(stopAfter, last)) return { does: 'pause', for: 'stop', sajdah };
  if (sleep?.kind === 'page' && endsPage(surah, ayah, last))
    return { does: 'pause', for: 'sleep', sajdah: false };
  if (sajdah) return { does: 'pause', for: 'sajdah', sajdah };

  const quiet = quietMs(options.pauseAfterMs, rate, cues[ayah - 1]);
  const passage = passageAt(options, surah, ayah, last);
  const repeated = passage?.to === ayah;
  if (repeated && (repeatCount === 0 || reps + 1 < repeatCount)) {
    const { from, to } = passage;
    const between = quietMs(options.passageGapMs, rate, cues[from - 1], cues[to - 1]);
    return { does: 'go to', ayah: from, quietMs: between || quiet, again: true };
  }
  const repeats = options.repeat !== 'off' && !repeated;
  // The end of a surah moves a playlist on by itself.
  if (ayah === last) return { does: 'go on', repeated };
  if (until > 0 && ayah >= until && !repeats) return { does: 'next part', repeated };
  if (!quiet) return { does: 'go on', repeated };
  return { does: 'go to', ayah: ayah + 1, quietMs: quiet, again: false, repeated };
}

type Passage = { from: number; to: number };

/** What the page of an ayah holds of its surah, which has so many ayahs. */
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

/** The passage around an ayah that repeats, or null. `count` is how many ayahs the surah has. */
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

/** A silence that follows the length of a sound lasts at least this long. */
const SHORTEST_MS = 500;

/** How long to be quiet, where below zero means as long as the sound from one cue to another. */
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
