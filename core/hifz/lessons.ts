import { clamp } from '@/core/numbers';
import { SURAHS } from '@/core/quran/surahs';
import { type AyahRef, JUZ_COUNT, juzOf, type Portion, pageOf } from '@/core/quran/units';
import { ayahsIn, mergePortions, unlearnedParts } from './portions';

// Lessons go from the last surah to the first, and within a surah from its beginning.

export type LessonPlan = {
  unit: 'ayah' | 'half' | 'page';
  /** New ayahs, for the unit "ayah". */
  size: number;
};

/** Up to this many ayahs aren't left over at a surah's end, but join its last lesson. */
const LESSON_TAIL = 2;
/** A page with no more ayahs than this isn't halved. */
const HALF_PAGE_MIN = 3;

/** The next portion to learn. Null if nothing is left. */
export function nextLesson(lessons: readonly Portion[], plan: LessonPlan): Portion | null {
  const learned = mergePortions(lessons); // after years of lessons, 4 times as fast
  for (const { number: surah, ayahs } of [...SURAHS].reverse()) {
    const [first] = unlearnedParts(learned, { surah, from: 1, to: ayahs });
    if (first) return lessonAt({ surah, ayah: first.from }, plan, learned);
  }
  return null;
}

/** The lesson that begins at an ayah. It ends before what is learned already. */
export function lessonAt(
  { surah, ayah }: AyahRef,
  { unit, size }: LessonPlan,
  learned: readonly Portion[],
): Portion {
  const count = SURAHS[surah - 1].ayahs;
  const from = clamp(ayah, 1, count);
  const end = Math.min(count, from + (unit === 'ayah' ? Math.max(1, Math.round(size)) : onPage()) - 1);
  const to = count - end <= LESSON_TAIL ? count : end;
  const [rest] = unlearnedParts(learned, { surah, from, to });
  return { surah, from, to: rest?.from === from ? rest.to : from };

  function onPage(): number {
    const page = pageOf(surah, from);
    let last = from;
    while (last < count && pageOf(surah, last + 1) === page) last += 1;
    const left = last - from + 1;
    const startsPage = from === 1 || pageOf(surah, from - 1) !== page;
    return unit === 'half' && startsPage && left > HALF_PAGE_MIN ? Math.ceil(left / 2) : left;
  }
}

/** How long a lesson takes, in whole minutes. */
export const lessonMinutes = (portion: Portion, repeats: number) =>
  Math.max(5, Math.round(ayahsIn(portion) * (1.2 + repeats * 0.3)));

/** How often the whole lesson is repeated after its ayahs. */
export function wholeRepeats(repeats: number): number {
  if (repeats >= 20) return 10;
  return repeats >= 10 ? 5 : Math.min(3, Math.max(1, Math.round(repeats)));
}

/** The learned share of each juz. */
export function juzShares(learned: readonly Portion[]): number[] {
  const total = new Array<number>(JUZ_COUNT).fill(0);
  const known = new Array<number>(JUZ_COUNT).fill(0);
  const count = (sums: number[], { surah, from, to }: Portion) => {
    for (let ayah = from; ayah <= to; ayah += 1) sums[juzOf(surah, ayah) - 1] += 1;
  };
  for (const { number: surah, ayahs } of SURAHS) count(total, { surah, from: 1, to: ayahs });
  for (const portion of mergePortions(learned)) count(known, portion);
  return total.map((ayahs, at) => Math.min(1, known[at] / ayahs));
}
