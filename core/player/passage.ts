import type { AyahCue } from '@/core/content/packs';
import type { PlayerOptions, PlayerSleep } from '@/core/player/state';
import { PAGE_STARTS, pageOf } from '@/core/quran/units';

type Passage = { from: number; to: number };

/** A silence that follows the length of a sound lasts at least this long. */
const SHORTEST_MS = 500;

/** The passage around an ayah that repeats, or null. `count` is how many ayahs the surah has. */
export function passageAt(
  { repeat, range }: Pick<PlayerOptions, 'repeat' | 'range'>,
  surah: number,
  ayah: number,
  count: number,
): Passage | null {
  const within = (place: number) => Math.min(Math.max(place, 1), count);
  switch (repeat) {
    case 'ayah':
      return { from: ayah, to: ayah };
    case 'surah':
      return { from: 1, to: count };
    case 'range':
      if (range?.surah !== surah) return null;
      return { from: within(range.from), to: within(range.to) };
    case 'page': {
      const page = pageOf(surah, ayah);
      const [firstSurah, first] = PAGE_STARTS[page - 1];
      const [nextSurah, next] = PAGE_STARTS[page] ?? [];
      return {
        from: within(firstSurah === surah ? first : 1),
        to: within(nextSurah === surah && next ? next - 1 : count),
      };
    }
    default:
      return null;
  }
}

/** How long to be quiet, where below zero means as long as the sound from one cue to another. */
export function quietMs(ms: number, rate: number, first?: AyahCue, last = first): number {
  if (ms >= 0) return ms;
  return first && last ? Math.max(SHORTEST_MS, (last.endMs - first.startMs) / (rate || 1)) : 0;
}

/** Whether the page after which to sleep ends with this ayah, in the order of the whole Quran. */
export function endsSleepPage(sleep: PlayerSleep | null, surah: number, ayah: number, count: number) {
  if (sleep?.kind !== 'page' || pageOf(surah, ayah) !== sleep.page) return false;
  if (ayah < count) return pageOf(surah, ayah + 1) !== sleep.page;
  return surah === 114 || pageOf(surah + 1, 1) !== sleep.page;
}
