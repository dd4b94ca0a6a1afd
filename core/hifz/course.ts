import type { HifzSettings } from '@/core/document/document';
import { ayahNumbers, type Portion } from '@/core/quran/units';
import { wholeRepeats } from './lessons';

// Plans a lesson as a list of stops: each ayah by itself (a long one breath by breath), then together with those
// before it, and at last everything in one go.

/** Words of an ayah, counted from 0. Pause signs count as words; `to` isn't included. */
export type WordRange = { from: number; to: number };

export type Stop = {
  kind: 'breath' | 'ayah' | 'join' | 'whole';
  /** Index of the ayah that is being learned, among those of the course. */
  index: number;
  /** The ayahs of the surah to recite. */
  from: number;
  to: number;
  /** For a breath: its words, and which of how many it is. */
  breath?: WordRange & { n: number; of: number };
  /** Clean repetitions that are needed to go on. */
  target: number;
};

type CoursePlan = Pick<HifzSettings, 'repeats' | 'breathGroups'>;
type WordsOf = (ayah: number) => readonly string[];

/**
 * The course of a lesson. After each ayah everything so far is recited once, and at the end the whole several times.
 */
export function lessonCourse({ from, to }: Portion, wordsOf: WordsOf, plan: CoursePlan): Stop[] {
  const index = to - from;
  const ayahs = ayahNumbers({ from, to }).flatMap((ayah, at) => [
    ...ayahStops(ayah, at, wordsOf, plan),
    ...(at > 0 ? [{ kind: 'join' as const, index: at, from, to: ayah, target: 1 }] : []),
  ]);
  return [...ayahs, { kind: 'whole', index, from, to, target: wholeRepeats(plan.repeats) }];
}

/** The course for chosen ayahs. Each is joined to the one before it if they are neighbours. */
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

/** Ayahs up to this many words are recited in one breath. */
const BREATH_WORDS = 12;
/** The fewest words before or after a cut. */
const BREATH_LEAST = 3;
const PAUSE = /^[\u06d6-\u06dc]$/;

/** Splits a long ayah at its pause signs, or in half if it has none. */
export function breathGroups(words: readonly string[], enabled: boolean): WordRange[] {
  const count = words.length;
  if (!enabled || count <= BREATH_WORDS) return [{ from: 0, to: count }];
  const pauses = words.flatMap((word, at) =>
    PAUSE.test(word) && at >= BREATH_LEAST && at <= count - BREATH_LEAST ? [at + 1] : [],
  );
  const cuts = [0, ...(pauses.length > 0 ? pauses : [Math.ceil(count / 2)]), count];
  return cuts.slice(1).flatMap((to, at) => (to > cuts[at] ? [{ from: cuts[at], to }] : []));
}

export const firstStopOfAyah = (course: readonly Stop[], index: number) =>
  Math.max(
    0,
    course.findIndex((stop) => stop.index === index && stop.kind !== 'join'),
  );

/** Whether the audio plays before the user recites. Joined ayahs are known already. */
export const playsFirst = ({ kind }: Stop) => kind === 'breath' || kind === 'ayah';
