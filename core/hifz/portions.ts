import { type AyahRef, type Portion, rukuOf } from '@/core/quran/units';

// Runs of ayahs, as sets: what is learned of a passage, and what is left of it.

export const ayahsIn = ({ from, to }: Portion) => to - from + 1;

/** Sorted, and without two that overlap or touch. */
export function mergePortions(portions: readonly Portion[]): Portion[] {
  const merged: Portion[] = [];
  for (const { surah, from, to } of [...portions].sort((a, b) => a.surah - b.surah || a.from - b.from)) {
    const last = merged.at(-1);
    if (last?.surah === surah && from <= last.to + 1) last.to = Math.max(last.to, to);
    else merged.push({ surah, from, to });
  }
  return merged;
}

export const ayahsCovered = (portions: readonly Portion[]) =>
  mergePortions(portions).reduce((sum, portion) => sum + ayahsIn(portion), 0);

/** The parts of a portion that aren't in `others`. */
export function unlearnedParts(others: readonly Portion[], { surah, from, to }: Portion): Portion[] {
  const parts: Portion[] = [];
  let next = from;
  for (const run of mergePortions(others.filter((each) => overlap(each, { surah, from, to })))) {
    if (run.from > next) parts.push({ surah, from: next, to: run.from - 1 });
    next = Math.max(next, run.to + 1);
  }
  if (next <= to) parts.push({ surah, from: next, to });
  return parts;
}

/** The parts of a portion that are in `others`. */
export const coveredParts = (others: readonly Portion[], portion: Portion): Portion[] =>
  unlearnedParts(unlearnedParts(others, portion), portion);

export const portionLearned = (others: readonly Portion[], portion: Portion) =>
  unlearnedParts(others, portion).length === 0;

export const overlap = (a: Portion, b: Portion) => a.surah === b.surah && a.to >= b.from && a.from <= b.to;

export const samePortion = (a: Portion, b: Portion) =>
  a.surah === b.surah && a.from === b.from && a.to === b.to;

/** The part of a portion that comes after `upTo`. */
export function partAfter(portion: Portion, upTo?: AyahRef): Portion[] {
  const { surah, from, to } = portion;
  if (!upTo || surah > upTo.surah) return [portion];
  return surah === upTo.surah && to > upTo.ayah ? [{ surah, from: Math.max(from, upTo.ayah + 1), to }] : [];
}

/** Splits a portion into its rukus. */
export function rukusOf({ surah, from, to }: Portion): Portion[] {
  const parts: Portion[] = [];
  for (let ayah = from; ayah <= to; ayah += 1) {
    const last = parts.at(-1);
    if (last && rukuOf(surah, ayah) === rukuOf(surah, last.to)) last.to = ayah;
    else parts.push({ surah, from: ayah, to: ayah });
  }
  return parts;
}
