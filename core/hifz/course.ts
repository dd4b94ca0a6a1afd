import type { HifzSettings } from '@/core/document/document';
import type { Portion } from '@/core/quran/units';
import { wholeRepeats } from './lessons';

// The way through a lesson, laid out beforehand: each ayah by itself, a long one breath by breath, then together with
// what came before it, and at last everything in one go.

/** Words of an ayah, counted from 0 with its signs; `to` is the first that isn't meant. */
export type WordRange = { from: number; to: number };

export type Stop = {
  kind: 'breath' | 'ayah' | 'join' | 'whole';
  /** The ayah that is being learned, counted from 0 among those of the course. */
  index: number;
  /** What is recited: ayahs of the surah. */
  from: number;
  to: number;
  /** Of a breath: its words, and which of how many it is. */
  breath?: WordRange & { n: number; of: number };
  /** So many clean repetitions lead on. */
  target: number;
};

type CoursePlan = Pick<HifzSettings, 'repeats' | 'breathGroups'>;
type WordsOf = (ayah: number) => readonly string[];

/** A lesson: after each ayah all of it so far, once, and the whole several times. */
export function lessonCourse({ from, to }: Portion, wordsOf: WordsOf, plan: CoursePlan): Stop[] {
  const index = to - from;
  const ayahs = range(from, to).flatMap((ayah, at) => [
    ...ayahStops(ayah, at, wordsOf, plan),
    ...(at > 0 ? [{ kind: 'join' as const, index: at, from, to: ayah, target: 1 }] : []),
  ]);
  return [...ayahs, { kind: 'whole', index, from, to, target: wholeRepeats(plan.repeats) }];
}

/** Chosen ayahs: each with the one before it where they are neighbours. */
export function drillCourse(
  ayahs: readonly number[],
  wordsOf: WordsOf,
  plan: CoursePlan & { joinRepeats: number },
): Stop[] {
  return ayahs.flatMap((ayah, at) => {
    const joins = plan.joinRepeats > 0 && ayahs[at - 1] === ayah - 1;
    return [
      ...ayahStops(ayah, at, wordsOf, plan),
      ...(joins
        ? [{ kind: 'join' as const, index: at, from: ayah - 1, to: ayah, target: plan.joinRepeats }]
        : []),
    ];
  });
}

function ayahStops(ayah: number, index: number, wordsOf: WordsOf, plan: CoursePlan): Stop[] {
  const place = { index, from: ayah, to: ayah };
  const breaths = breathGroups(wordsOf(ayah), plan.breathGroups);
  const stops: Stop[] = breaths.map((words, at) => ({
    kind: 'breath',
    ...place,
    breath: { ...words, n: at + 1, of: breaths.length },
    target: 1,
  }));
  return [...(stops.length > 1 ? stops : []), { kind: 'ayah', ...place, target: plan.repeats }];
}

/** Ayahs of so many words are said in one breath. */
const BREATH_WORDS = 12;
/** A breath isn't cut off nearer than this to the beginning or the end. */
const BREATH_LEAST = 3;
const PAUSE = /^[\u06d6-\u06dc]$/;

/** A long ayah in parts that end at its pause signs, or in two halves when it has none. */
export function breathGroups(words: readonly string[], enabled: boolean): WordRange[] {
  const count = words.length;
  if (!enabled || count <= BREATH_WORDS) return [{ from: 0, to: count }];
  const pauses = words.flatMap((word, at) =>
    PAUSE.test(word) && at >= BREATH_LEAST && at <= count - BREATH_LEAST ? [at + 1] : [],
  );
  const cuts = [0, ...(pauses.length > 0 ? pauses : [Math.ceil(count / 2)]), count];
  return cuts.slice(1).flatMap((to, at) => (to > cuts[at] ? [{ from: cuts[at], to }] : []));
}

/** Where an ayah of the course begins. */
export const firstStopOfAyah = (course: readonly Stop[], index: number) =>
  Math.max(
    0,
    course.findIndex((stop) => stop.index === index && stop.kind !== 'join'),
  );

/** The reciter shows it first; what is joined is known already. */
export const playsFirst = ({ kind }: Stop) => kind === 'breath' || kind === 'ayah';

const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, at) => from + at);
