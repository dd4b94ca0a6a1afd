import type { WordState, WordVerdict } from '../judging/verdict';
import type { AyahPlace, WordPlace } from '../quran/places';
import type { FallbackMatch } from '../quran/whole-ayah';

/** Counts an ayah's words by their verdicts. */
export type AyahTally = AyahPlace & { readonly [State in WordState]: number } & {
  /** The ayah's words. */
  readonly words: number;
  /** The order in which ayahs were first heard. */
  readonly firstSeen: number;
  /** Counts as recited only because its neighbours were. */
  readonly bridged?: boolean;
};

type Counting = AyahTally & { -readonly [State in WordState]: number };

export type Tallies = ReadonlyMap<string, AyahTally>;
export type WordCount = (surah: number, ayah: number) => number;

type FinalSequence = {
  readonly verses: readonly (AyahPlace & { readonly confidence: number })[];
  readonly confidence: number;
};

/** The share of an ayah's words that must have been heard. */
export const MIN_WORD_FRACTION = 0.5;
/** The longest ayah, in words, that counts as recited because its neighbours were. */
export const GAP_MAX_WORDS = 3;

const COUNTS = { ok: 0, unsure: 0, wrong: 0, skipped: 0, pending: 0 };
const STATES = Object.keys(COUNTS) as WordState[];

export const ayahKey = ({ surah, ayah }: AyahPlace) => `${surah}:${ayah}`;

const heardWords = ({ ok, unsure }: AyahTally) => ok + unsure;

/** The share of an ayah's words that were heard; above 1 when it was recited more than once. */
export const ayahConfidence = (tally: AyahTally) => (tally.words <= 0 ? 0 : heardWords(tally) / tally.words);

export const ayahMeetsGate = (tally: AyahTally, fraction = MIN_WORD_FRACTION) =>
  heardWords(tally) >= Math.max(1, fraction * tally.words) && tally.wrong <= heardWords(tally);

/** Whether more of its words were heard than left out. */
export const wasRecited = (tally: AyahTally) => ayahMeetsGate(tally) && tally.skipped < heardWords(tally);

export function snapshotTallies(verdicts: readonly WordVerdict[], wordCount: WordCount): Tallies {
  const tallies = new Map<string, Counting>();
  let current: Counting | undefined;
  for (const { surah, ayah, state } of verdicts) {
    if (current?.ayah !== ayah || current.surah !== surah) {
      const key = ayahKey({ surah, ayah });
      const words = wordCount(surah, ayah);
      current = tallies.get(key) ?? { surah, ayah, ...COUNTS, words, firstSeen: tallies.size };
      tallies.set(key, current);
    }
    current[state]++;
  }
  return tallies;
}

/** Adds a snapshot to the tallies that are kept. */
export function accumulateSnapshot(kept: Map<string, AyahTally>, snapshot: Tallies) {
  for (const [key, tally] of snapshot) {
    const before = kept.get(key);
    kept.set(key, before ? sum(before, tally) : { ...tally, firstSeen: kept.size });
  }
}

export function mergeTallies(kept: Tallies, snapshot: Tallies): Tallies {
  const merged = new Map(kept);
  accumulateSnapshot(merged, snapshot);
  return merged;
}

function sum(one: AyahTally, other: AyahTally): AyahTally {
  const counts = Object.fromEntries(STATES.map((state) => [state, one[state] + other[state]]));
  return { ...one, ...counts, words: Math.max(one.words, other.words) };
}

const inOrder = (tallies: readonly AyahTally[]) =>
  [...tallies].sort((one, other) => one.firstSeen - other.firstSeen);

/** The ayahs that count as recited and weren't reported yet. */
export const newlyEligibleAyahs = (
  tallies: Tallies | readonly AyahTally[],
  emitted: ReadonlySet<string>,
  fraction = MIN_WORD_FRACTION,
) =>
  inOrder(
    [...tallies.values()].filter((tally) => ayahMeetsGate(tally, fraction) && !emitted.has(ayahKey(tally))),
  );

export const shouldRunFallback = (emitted: readonly string[]) => emitted.length === 0;

/** Also lets in short ayahs of which too little was heard, when both their neighbours were recited. */
export function bridgeGapAyahs(
  gated: readonly AyahTally[],
  all: readonly AyahTally[],
  gapMaxWords = GAP_MAX_WORDS,
): AyahTally[] {
  const recited = new Set(gated.map(ayahKey));
  const bridged: AyahTally[] = [];
  for (const tally of all) {
    const { surah, ayah, words, wrong } = tally;
    const short = words <= gapMaxWords && heardWords(tally) >= 1 && wrong <= heardWords(tally);
    const neighbours = [ayah - 1, ayah + 1].every((other) => recited.has(ayahKey({ surah, ayah: other })));
    if (recited.has(ayahKey(tally)) || !short || !neighbours) continue;
    recited.add(ayahKey(tally));
    bridged.push({ ...tally, bridged: true });
  }
  return bridged.length ? inOrder([...gated, ...bridged]) : [...gated];
}

export const fallbackConfidence = (distance: number) =>
  Number.isFinite(distance) ? Math.min(1, Math.max(0, 1 - distance)) : 0;

/** All that was recited, in order; the closest ayah when nothing could be followed. */
export function buildFinalSequence(
  tallies: readonly AyahTally[],
  fallback: FallbackMatch | null,
  fraction = MIN_WORD_FRACTION,
): FinalSequence {
  const recited = inOrder(tallies.filter((tally) => ayahMeetsGate(tally, fraction)));
  if (recited.length) {
    const verses = recited.map((tally) => ({
      surah: tally.surah,
      ayah: tally.ayah,
      confidence: ayahConfidence(tally),
    }));
    const total = verses.reduce((all, { confidence }) => all + confidence, 0);
    return { verses, confidence: total / verses.length };
  }
  if (!fallback) return { verses: [], confidence: 0 };
  const confidence = fallbackConfidence(fallback.distance);
  return { verses: [{ surah: fallback.surah, ayah: fallback.ayah, confidence }], confidence };
}

export const wordProgressFromCursor = (
  { surah, ayah, word }: WordPlace,
  verdicts: readonly WordVerdict[],
  total_words: number,
) => ({
  type: 'word_progress' as const,
  surah,
  ayah,
  word_index: word,
  total_words,
  matched_indices: verdicts
    .filter((verdict) => verdict.surah === surah && verdict.ayah === ayah)
    .filter(({ state }) => state === 'ok' || state === 'unsure')
    .map((verdict) => verdict.word)
    .sort((one, other) => one - other),
});
