import type { AyahPlace } from '../quran/places';
import type { Lookalike, Region } from './index-data';

/** An ayah as it might be said by mistake: `mid` in the place of its own words from `i1` up to `i2`. */
export type VerseVariant = {
  readonly words: readonly string[];
  /** The first changed word, and the place right after those put in. */
  readonly word: number;
  readonly end: number;
  readonly kind: 'possible_omission' | 'possible_substitution';
  readonly from: AyahPlace;
  readonly family: 'lookalike' | 'drop';
  readonly span: number;
  readonly i1: number;
  readonly i2: number;
  readonly mid: readonly string[];
};

type Change = { readonly start: number; readonly end: number; readonly mid: readonly string[] };

function variant(
  own: readonly string[],
  { start, end, mid }: Change,
  from: AyahPlace,
  family: VerseVariant['family'],
) {
  const kind = mid.length ? ('possible_substitution' as const) : ('possible_omission' as const);
  const words = own.toSpliced(start, end - start, ...mid);
  const place = { word: start, end: start + mid.length, span: end - start, i1: start, i2: end };
  return { words, kind, from, family, mid, ...place };
}

/** Makes the variants of an ayah with a similar one's words, one for each place where the two differ. */
export function variantsFor(
  own: readonly string[],
  other: readonly string[],
  { ayah, regions }: Lookalike,
): VerseVariant[] {
  const made = new Map<string, VerseVariant>();
  const add = (start: number, end: number, mid: readonly string[]) => {
    const key = [start, end, ...mid].join('\u0001');
    if (!made.has(key)) made.set(key, variant(own, { start, end, mid }, ayah, 'lookalike'));
  };
  for (const { kind, start, end, otherStart, otherEnd } of [
    ...regions.filter((one) => one.kind !== 2),
    ...runs(regions),
  ]) {
    if (end <= start) continue;
    const mid = other.slice(otherStart, otherEnd);
    add(start, end, mid);
    if (kind === 0 && mid.length === end - start && mid.length > 1)
      for (const [j, word] of mid.entries()) add(start + j, start + j + 1, [word]);
  }
  return [...made.values()];
}

/** Regions that follow each other in both ayahs, taken as one. */
function runs(regions: readonly Region[]): Region[] {
  const joined: Region[] = [];
  for (const region of regions) {
    const last = joined.at(-1);
    if (last?.end === region.start && last.otherEnd === region.otherStart)
      joined[joined.length - 1] = { ...last, kind: RUN, end: region.end, otherEnd: region.otherEnd };
    else joined.push(region);
  }
  return joined.filter(({ kind }) => kind === RUN);
}
const RUN = -1;

/** The ayah without one or two of its inner words. */
export function dropVariants(own: readonly string[], ayah: AyahPlace, most = 2): VerseVariant[] {
  const inner = Array.from({ length: Math.max(0, own.length - 2) }, (_, i) => i + 1);
  return inner.flatMap((start) =>
    Array.from({ length: most }, (_, d) => start + d + 1)
      .filter((end) => end < own.length)
      .map((end) => variant(own, { start, end, mid: [] }, ayah, 'drop')),
  );
}
