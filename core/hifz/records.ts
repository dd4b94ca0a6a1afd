import { SURAHS } from '@/core/quran/surahs';
import type { Portion } from '@/core/quran/units';
import type { HifzState, LessonEntry, LessonMark, LessonProgress } from './document';
import { SESSIONS_KEPT } from './document';
import { ayahsIn, mergePortions, overlap, samePortion, unlearnedParts } from './portions';
import type { TasmiReport } from './report';

// Changes to what is stored of the user's lessons.

/** Ayahs that the user marks as known count as learned this many days ago. */
export const KNOWN_AGE_DAYS = 30;

/** The mark of a whole recitation. It has stumbled also if an ayah was left out or the end wasn't reached. */
export function reportMark({
  corrected,
  prompted,
  unheard,
  reached,
  range,
}: TasmiReport): Exclude<LessonMark, 'known'> {
  if (corrected > 0 || unheard > 0 || reached < range.to) return 'stumbled';
  return prompted > 0 ? 'prompted' : 'clean';
}

export const weakestMark = (marks: readonly LessonMark[]) =>
  (['stumbled', 'prompted'] as const).find((mark) => marks.includes(mark)) ?? 'clean';

/** Adds a learned portion. Ayahs that were learned before keep their day. */
export const withLesson = (
  hifz: HifzState,
  portion: Portion,
  day: number,
  mark: LessonEntry['mark'],
): HifzState => ({
  ...hifz,
  lessons: [...hifz.lessons, ...newEntries(hifz.lessons, portion, day, mark)],
  at: null,
});

/**
 * Marks portions as known, or takes that back. Ayahs learned in lessons stay, and so do those that were known before
 * the whole juz was marked.
 */
export function withKnown(
  hifz: HifzState,
  portions: readonly Portion[],
  known: boolean,
  day: number,
  juz?: number,
): HifzState {
  let { lessons } = hifz;
  const withJuz = juz !== undefined && lessons.some((entry) => entry.juz === juz);
  for (const portion of portions) {
    lessons = known
      ? [...lessons, ...newEntries(lessons, portion, day - KNOWN_AGE_DAYS, 'known', juz)]
      : lessons.flatMap((entry) => (withJuz && entry.juz !== juz ? [entry] : withoutKnown(entry, portion)));
  }
  const { at } = hifz;
  const begun = at && unlearnedParts(lessons, { ...at, to: at.from }).length > 0;
  return { ...hifz, lessons, at: begun ? at : null };
}

export const hasKnownMark = (lessons: readonly LessonEntry[], portion: Portion) =>
  lessons.some((entry) => entry.mark === 'known' && overlap(entry, portion));

export const withProgress = (hifz: HifzState, at: LessonProgress | null): HifzState =>
  at === hifz.at ? hifz : { ...hifz, at };

/** Where to continue a lesson: only on the same day, and only the very same one. */
export function progressFor({ at }: Pick<HifzState, 'at'>, portion: Portion, day: number) {
  if (at?.day !== day || !samePortion(at, portion)) return { step: 0, index: 0 };
  return { step: at.step, index: Math.min(at.index, ayahsIn(portion) - 1) };
}

export function keepSession(hifz: HifzState, report: TasmiReport): HifzState {
  const id = String(report.at);
  const others = hifz.sessions.filter((session) => session.id !== id);
  return { ...hifz, sessions: [{ id, report }, ...others].slice(0, SESSIONS_KEPT) };
}

/** Migrates the data from before there were lessons, once. */
export function migrateLessons(
  hifz: HifzState,
  learnedUpTo: { surah: number; ayah: number } | null,
  day: number,
): HifzState {
  if (hifz.migrated) return hifz;
  const reviewed = hifz.strengths.filter(({ box }) => box >= 1);
  const old = [
    ...(learnedUpTo ? [{ surah: learnedUpTo.surah, from: 1, to: learnedUpTo.ayah }] : []),
    ...reviewed,
  ];
  const portions = old
    .map(({ surah, from, to }) => ({ surah, from, to: Math.min(to, SURAHS[surah - 1].ayahs) }))
    .filter(({ from, to }) => to >= from);
  return { ...withKnown(hifz, mergePortions(portions), true, day), migrated: true };
}

const newEntries = (
  learned: readonly LessonEntry[],
  portion: Portion,
  day: number,
  mark: LessonEntry['mark'],
  juz?: number,
): LessonEntry[] =>
  unlearnedParts(learned, portion).map((part) => ({ ...part, day, mark, ...(juz && { juz }) }));

function withoutKnown(entry: LessonEntry, portion: Portion): LessonEntry[] {
  if (entry.mark !== 'known' || !overlap(entry, portion)) return [entry];
  return [
    { ...entry, to: portion.from - 1 },
    { ...entry, from: portion.to + 1 },
  ].filter(({ from, to }) => from <= to);
}
