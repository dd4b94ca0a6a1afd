import type { HifzSettings } from '@/core/document/document';
import { surahName } from '@/core/player/texts';
import { JUZ_COUNT, JUZ_NAMES, juzOf, juzPortions, type Portion, portionAyahs } from '@/core/quran/units';
import type { I18n } from '@/core/text/i18n';
import type { HifzDay } from './day';
import { type LessonEntry, REVISION_KINDS, type RevisionKind } from './document';
import { juzShares, lessonMinutes } from './lessons';
import { ayahsIn, portionLearned, unlearnedParts } from './portions';
import { hasKnownMark, progressFor } from './records';
import { rangeLabel, rangeList } from './texts';

// Texts of the Quran tab's side for memorising: the day's lesson, its revision, and how much is learned.

type LessonKind = 'new' | RevisionKind;

/** What schools call a part of the day, if the user wants to see it. */
export const termOf = (part: LessonKind, terms: HifzSettings['terms'], { t }: I18n) =>
  terms === 'none' ? undefined : t(`hifz.today.term.${terms}.${part}`);

export function lessonCard({ lesson, learnedToday, progress, day }: HifzDay, repeats: number, i18n: I18n) {
  const { t, number, count } = i18n;
  const kicker = t('hifzSide.lesson.kicker');
  if (!lesson)
    return {
      kicker,
      title: t('hifzSide.lesson.none'),
      detail: t('hifzSide.lesson.none.detail'),
      start: null,
    };
  const begun = progressFor({ at: progress }, lesson, day).step > 0;
  return {
    kicker: learnedToday && !begun ? t('hifzSide.lesson.learned') : kicker,
    title: surahName(lesson.surah),
    detail: t('hifzSide.lesson.detail', {
      from: number(lesson.from),
      to: number(lesson.to),
      ayahs: count('ayah', ayahsIn(lesson)),
      minutes: number(lessonMinutes(lesson, repeats)),
    }),
    start: t(`hifzSide.lesson.${begun ? 'continue' : learnedToday ? 'another' : 'start'}`),
  };
}

export type RevisionRow = {
  kind: RevisionKind;
  name: string;
  term?: string;
  body: string;
  done: boolean;
  /** Whether there is anything to revise. */
  open: boolean;
};

export const revisionRows = (day: HifzDay, terms: HifzSettings['terms'], i18n: I18n): RevisionRow[] =>
  REVISION_KINDS.map((kind) => ({
    kind,
    name: i18n.t(`hifz.today.${kind}`),
    term: termOf(kind, terms, i18n),
    body: withStatus(day, kind, revisionText(day, kind, i18n), i18n),
    done: day.status[kind] === 'done',
    open: day[kind].length > 0,
  }));

function revisionText(
  { lessons, recent, recentCount, old }: HifzDay,
  kind: RevisionKind,
  i18n: I18n,
): string {
  const { t, count } = i18n;
  if (kind === 'old')
    return old.length > 0 ? t('hifzSide.old.body', { list: rangeList(old, i18n) }) : t('hifzSide.old.off');
  if (recent.length > 0)
    return t('hifzSide.recent.body', {
      lessons: count('lesson', recentCount),
      ayahs: count('ayah', portionAyahs(recent)),
    });
  const hasLearned = lessons.some(({ mark }) => mark !== 'known');
  return t(hasLearned ? 'hifzSide.recent.none' : 'hifzSide.recent.off');
}

function withStatus(day: HifzDay, kind: RevisionKind, body: string, i18n: I18n): string {
  const status = day.status[kind];
  if (status === 'stumbled') return i18n.t('hifzR2.part.stumbled', { body });
  if (status !== 'again') return body;
  return `${i18n.t('hifzR2.part.again', { list: rangeLabel(day[kind][0], i18n) })} · ${body}`;
}

/** "New An-Naas 1–6 · Recent 9 ayahs · Old Al-Mulk 1–30"; empty when there is nothing to come. */
export function tomorrowLine({ tomorrow: { lesson, recent, old } }: HifzDay, i18n: I18n): string {
  const { t, count } = i18n;
  const parts: [LessonKind, string | null][] = [
    ['new', lesson && rangeLabel(lesson, i18n)],
    ['recent', recent.length > 0 ? count('ayah', portionAyahs(recent)) : null],
    ['old', old.length > 0 ? rangeList(old, i18n) : null],
  ];
  return parts
    .flatMap(([part, what]) =>
      what ? t('hifzSide.tomorrow.part', { part: t(`hifz.today.${part}`), what }) : [],
    )
    .join(' · ');
}

/** From this share on, a juz counts as learned. */
const FULL_SHARE = 0.999;

export type JuzCell = { juz: number; state: 'none' | 'some' | 'full'; percent: number; spoken: string };

export const hifzJuzCells = (lessons: readonly Portion[], { t, number }: I18n): JuzCell[] =>
  juzShares(lessons).map((share, at) => {
    const state = share >= FULL_SHARE ? 'full' : share > 0 ? 'some' : 'none';
    const juz = at + 1;
    const spoken = `${t('hifz.juz', { n: number(juz) })}, ${t(`hifzSide.map.${state}`)}`;
    return { juz, state, percent: Math.round(share * 100), spoken };
  });

export type PortionRow = {
  portion: Portion;
  name: string;
  learned: number;
  ayahs: number;
  percent: number;
  count: string;
};

export function portionRow(lessons: readonly Portion[], portion: Portion, { t, number }: I18n): PortionRow {
  const ayahs = ayahsIn(portion);
  const learned = ayahs - portionAyahs(unlearnedParts(lessons, portion));
  return {
    portion,
    name: surahName(portion.surah),
    learned,
    ayahs,
    percent: Math.round((100 * learned) / ayahs),
    count: t('hifzSide.count', { n: number(learned), of: number(ayahs) }),
  };
}

const ROWS_SHOWN = 8;
const ROWS_BEFORE = 2;

/** The surahs around the lesson, in the order in which they are learned. */
export function hifzSurahRows({ lessons, lesson }: Pick<HifzDay, 'lessons' | 'lesson'>, i18n: I18n) {
  const juz = lesson ? juzOf(lesson.surah, lesson.from) : JUZ_COUNT;
  const rows = juzPortions(juz)
    .reverse()
    .map((portion) => portionRow(lessons, portion, i18n));
  const next = rows.findIndex(({ learned, ayahs }) => learned < ayahs);
  const first = Math.max(
    0,
    Math.min(rows.length - ROWS_SHOWN, (next < 0 ? rows.length : next) - ROWS_BEFORE),
  );
  const title = i18n.t('hifzSide.surahs.title', { n: i18n.number(juz), name: JUZ_NAMES[juz - 1].name });
  return { title, rows: rows.slice(first, first + ROWS_SHOWN) };
}

/** The switch "I know this". `fixed` if everything was learned in lessons, which the switch can't take back. */
export const knownSwitch = (lessons: readonly LessonEntry[], portions: readonly Portion[]) => {
  const on = portions.length > 0 && portions.every((portion) => portionLearned(lessons, portion));
  return { on, fixed: on && !portions.some((portion) => hasKnownMark(lessons, portion)) };
};
