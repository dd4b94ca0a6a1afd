import type { QuranCorpus } from '../quran/corpus';
import { costTable } from '../quran/costs';
import type { AyahPlace } from '../quran/places';
import {
  alignPath,
  backwardInit,
  backwardStep,
  type Column,
  combine,
  forwardInit,
  forwardStep,
} from './heard-path';
import { lookalikes, type StructuralIndexData, soundsOf } from './index-data';
import { pyRound } from './rounding';
import type { LoggedToken } from './segments';
import { dropVariants, type VerseVariant, variantsFor } from './verse-variants';

// Finds words that the reciter may have taken from a similar ayah.

/** The least margin of a `lookalike` and of a `drop`, the most changed words, and the greatest `loc` and `ayahD`. */
export const SIMILAR_VERSE_RULE = { lookalike: 3.5, drop: 10, maxSpan: 1, loc: 0.25, ayahFit: 0.5 };

/** An ayah with changed words, and how much better that matches what was heard. */
export type SimilarVerseCandidate = AyahPlace &
  Pick<VerseVariant, 'word' | 'kind' | 'family' | 'span' | 'from'> & {
    /** Which of the given ayahs. */
    readonly slot: number;
    readonly margin: number;
    /** The margin over every ayah that was compared, not only this one. */
    readonly marginAll: number;
    readonly known: boolean;
    /** When the change was heard, and how well it fits there and in the whole ayah; null for what isn't worth it. */
    readonly at: number | null;
    readonly loc: number | null;
    readonly ayahD: number | null;
  };

const LEAST_HEARD = 8;

const score = ({ known, margin, marginAll }: SimilarVerseCandidate) => (known ? margin : marginAll);

export const similarVerseEligible = (candidate: SimilarVerseCandidate, rule = SIMILAR_VERSE_RULE) =>
  score(candidate) >= rule[candidate.family] &&
  candidate.span <= rule.maxSpan &&
  !(candidate.family === 'drop' && candidate.span > 2);

/** The clearest change of each ayah. */
export function similarVersePick(candidates: readonly SimilarVerseCandidate[], rule = SIMILAR_VERSE_RULE) {
  const picked = new Map<number, SimilarVerseCandidate>();
  for (const candidate of candidates) {
    const { at, loc, ayahD, slot } = candidate;
    const fits = at !== null && loc !== null && loc <= rule.loc && ayahD !== null && ayahD <= rule.ayahFit;
    const best = picked.get(slot);
    if (fits && similarVerseEligible(candidate, rule) && (!best || score(candidate) > score(best)))
      picked.set(slot, candidate);
  }
  return [...picked.values()];
}

/**
 * Tries for each ayah that was recited what a reciter may have said instead: the words of an ayah that reads alike, or
 * one word less. `known` when the ayahs are those that were expected.
 */
export function similarVerseCandidates(
  corpus: QuranCorpus,
  index: StructuralIndexData,
  tokens: readonly LoggedToken[],
  ayahs: readonly AyahPlace[],
  known: boolean,
  seconds: number,
  eligible: (candidate: SimilarVerseCandidate) => boolean = () => true,
): SimilarVerseCandidate[] {
  const table = costTable();
  const slots = ayahs.filter(({ surah, ayah }) => corpus.hasAyah(surah, ayah));
  const times = tokens.flatMap(({ sym, t }) => Array<number>(sym.length).fill(t));
  if (!slots.length || times.length < LEAST_HEARD) return [];
  const heard = table.encode(tokens.map(({ sym }) => sym).join(''));
  const read = (column: Column, word: string) =>
    table.encode(word).reduce((now, id) => forwardStep(now, heard, id, table), column);
  const texts = slots.map((ayah) => soundsOf(corpus, ayah));

  // Matches what lies before and after each ayah once for all its variants.
  const before = [forwardInit(heard.length)];
  for (const words of texts) before.push(words.reduce(read, before[before.length - 1]));
  const after = [{ column: backwardInit(heard.length), length: 0 }];
  for (const words of texts.toReversed()) after.unshift(words.reduceRight(readBack, after[0]));
  function readBack(now: { column: Column; length: number }, word: string) {
    return table.encode(word).reduceRight(
      ({ column, length }, id) => ({
        column: backwardStep(column, heard, id, length + 1, table),
        length: length + 1,
      }),
      now,
    );
  }

  return slots.flatMap((own, slot) => {
    const bounds = new Map<string, ReturnType<typeof boundsOf>>();
    const boundsOf = (words: readonly string[]) => {
      const forward = [before[slot]];
      for (const word of words) forward.push(read(forward[forward.length - 1], word));
      const backward = [after[slot + 1]];
      for (const word of words.toReversed()) backward.unshift(readBack(backward[0], word));
      return { forward, backward, cost: combine(forward[words.length], backward[words.length].column) };
    };
    const explain = (ayah: AyahPlace) => {
      const key = keyOf(ayah);
      const found = bounds.get(key) ?? boundsOf(soundsOf(corpus, ayah));
      bounds.set(key, found);
      return found;
    };

    const likes = (ayah: AyahPlace) => lookalikes(index, keyOf(ayah));
    const options = known ? [own] : [own, ...likes(own).map(({ ayah }) => ayah)];
    for (const option of options) explain(option);
    return options.flatMap((option, o) => {
      const { forward, backward, cost } = explain(option);
      if (!known) for (const { ayah } of likes(option)) explain(ayah);
      const least = known ? cost : Math.min(...Array.from(bounds.values(), (one) => one.cost));
      const words = soundsOf(corpus, option);
      const variants = [
        ...likes(option).flatMap((like) => variantsFor(words, soundsOf(corpus, like.ayah), like)),
        ...(known || o === 0 ? dropVariants(words, option) : []),
      ];
      return variants.map((variant): SimilarVerseCandidate => {
        const changed = combine(variant.mid.reduce(read, forward[variant.i1]), backward[variant.i2].column);
        const { word, kind, family, span, from } = variant;
        const candidate = {
          slot,
          ...option,
          word,
          kind,
          family,
          span,
          from,
          known,
          margin: pyRound(cost - changed, 3),
          marginAll: pyRound(least - changed, 3),
          at: null,
          loc: null,
          ayahD: null,
        };
        const worth = candidate.margin > 0 && candidate.marginAll > 0 && eligible(candidate);
        return worth ? { ...candidate, ...place(variant, slot) } : candidate;
      });
    });
  });

  /** Finds when the change was heard, by aligning the whole changed text. */
  function place(variant: VerseVariant, slot: number) {
    const words = texts.with(slot, [...variant.words]).flat();
    const starts = [0];
    for (const word of words) starts.push(starts[starts.length - 1] + word.length);
    const { last, rc } = alignPath(heard, table.encode(words.join('')), table);
    const first = texts.slice(0, slot).flat().length;
    const next = first + variant.end;
    const end = first + variant.words.length;
    const mean = (from: number, to: number) => {
      const costs = rc.subarray(starts[from], starts[to]);
      return pyRound(costs.reduce((sum, cost) => sum + cost, 0) / Math.max(1, costs.length), 3);
    };
    const heardAt = next < words.length ? last[starts[next + 1] - 1] : -1;
    return {
      at: pyRound(heardAt < 0 ? seconds + 2 : times[heardAt], 2),
      loc: mean(Math.max(first, first + variant.word - 1), Math.min(end, next + 1)),
      ayahD: mean(first, end),
    };
  }
}

const keyOf = ({ surah, ayah }: AyahPlace) => `${surah}:${ayah}`;
