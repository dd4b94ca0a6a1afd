import { expect, test } from 'vitest';
import { HIFZ_KEY } from '@/core/document/split-store';
import { unreadableKey } from '@/core/document/store';
import { isLearned, learnedInSurah } from '@/core/other-devices/learned';
import { AYAH_COUNT, juzPortions, type Portion } from '@/core/quran/units';
import { memoryStorage } from '@/core/stored/in-memory';
import { createI18n } from '@/core/text/i18n';
import { type HifzState, parseHifz } from './document';
import { type LessonPlan, lessonAt, lessonMinutes, nextLesson, wholeRepeats } from './lessons';
import { ayahsCovered, coveredParts, mergePortions, unlearnedParts } from './portions';
import {
  keepSession,
  migrateLessons,
  progressFor,
  reportMark,
  withKnown,
  withLesson,
  withProgress,
} from './records';
import type { TasmiReport } from './report';
import { withRevision } from './revision';
import {
  type DayPart,
  dayLine,
  dayNextLabel,
  dayParams,
  dayRoute,
  parseDay,
  parseUnit,
  unitParams,
} from './route';

const part = (text: string): Portion => {
  const [surah, from, to] = text.split(/[:-]/).map(Number);
  return { surah, from, to };
};
const parts = (...texts: string[]) => texts.map(part);
const learned = (day: number, ...texts: string[]) =>
  parts(...texts).reduce((hifz, portion) => withLesson(hifz, portion, day, 'clean'), parseHifz(null));

test('portions that touch are merged, and the unlearned parts of one are found', () => {
  expect(mergePortions(parts('2:6-9', '2:1-5', '2:3-4', '3:1-5', '3:7-9'))).toEqual(
    parts('2:1-9', '3:1-5', '3:7-9'),
  );
  const others = parts('67:1-10', '67:15-20');
  expect(unlearnedParts(others, part('67:1-30'))).toEqual(parts('67:11-14', '67:21-30'));
  expect(coveredParts(others, part('67:1-30'))).toEqual(others);
  expect(learnedInSurah([...others, part('67:8-16'), part('68:1-5')], 67)).toBe(20);
  expect([10, 11, 15].map((ayah) => isLearned(others, 67, ayah))).toEqual([true, false, true]);
});

test.each<LessonPlan>([
  { unit: 'ayah', size: 5 },
  { unit: 'half', size: 5 },
  { unit: 'page', size: 5 },
])('lesson after lesson by $unit covers the whole Quran, no ayah twice', (plan) => {
  const lessons: Portion[] = [];
  let ayahs = 0;
  // Merged as they come: only what is learned matters, not how.
  for (let known: Portion[] = []; ; known = mergePortions([...known, lessons.at(-1) as Portion])) {
    const lesson = nextLesson(known, plan);
    if (!lesson) break;
    expect(unlearnedParts(known, lesson)).toEqual([lesson]);
    lessons.push(lesson);
    ayahs += lesson.to - lesson.from + 1;
  }
  expect(ayahs).toBe(AYAH_COUNT);
});

test('a lesson ends before what is learned, and takes a short rest of its surah along', () => {
  const five = { unit: 'ayah', size: 5 } as const;
  expect(nextLesson([], five)).toEqual(part('114:1-6'));
  expect(lessonAt({ surah: 67, ayah: 3 }, five, parts('67:6-8'))).toEqual(part('67:3-5'));
  expect(lessonAt({ surah: 67, ayah: 24 }, five, [])).toEqual(part('67:24-30'));
  expect([part('2:1-5'), part('2:1-7'), part('2:1-1')].map((each) => lessonMinutes(each, 3))).toEqual([
    10, 15, 5,
  ]);
  expect([0, 3, 10, 20].map(wholeRepeats)).toEqual([1, 3, 5, 10]);
});

test('known portions come and go beside lessons, and a lesson begun inside them is over', () => {
  const begun = { ...part('2:10-14'), day: 100, step: 2, index: 9 };
  let hifz = withProgress(learned(90, '2:5-9'), begun);
  expect(progressFor(hifz, part('2:10-14'), 100)).toEqual({ step: 2, index: 4 });
  expect(progressFor(hifz, part('2:10-14'), 101)).toEqual({ step: 0, index: 0 });
  hifz = withKnown(hifz, parts('2:1-20'), true, 100);
  expect(hifz.at).toBeNull();
  expect(hifz.lessons.map(({ mark }) => mark)).toEqual(['clean', 'known', 'known']);
  expect(withKnown(hifz, parts('2:1-20'), false, 100).lessons).toHaveLength(1);
});

test('a juz that is known as a whole, and then not, gives back what was known before', () => {
  const juz = juzPortions(30);
  const before = withKnown(learned(90, '114:1-6'), parts('112:1-4'), true, 100);
  const whole = withKnown(before, juz, true, 101, 30);
  expect(ayahsCovered(whole.lessons)).toBe(564);
  expect(withKnown(whole, juz, false, 101, 30)).toEqual(before);
  expect(withKnown(before, juz, false, 101, 30).lessons).toHaveLength(1); // marked one by one, taken back at once
});

const report = (more: Partial<TasmiReport> = {}) =>
  ({
    range: part('67:1-30'),
    ayahs: [],
    corrected: 0,
    prompted: 0,
    reached: 30,
    at: 5,
    ...more,
  }) as TasmiReport;

test('a recitation that was left early has stumbled, and each report is stored once', () => {
  expect(reportMark(report({ reached: 29 }))).toBe('stumbled');
  expect(reportMark(report({ prompted: 1 }))).toBe('prompted');
  let hifz = parseHifz(null);
  for (let at = 0; at < 205; at += 1) hifz = keepSession(hifz, report({ at }));
  hifz = keepSession(hifz, report({ at: 204 }));
  expect(hifz.sessions).toHaveLength(200);
  expect(hifz.sessions[0].id).toBe('204');
});

test('a damaged entry is dropped and the others stay; a damaged document is set aside', () => {
  const sound = withRevision(learned(100, '114:1-6'), 101, 'old', 'stumbled', parts('114:1-2'));
  expect(parseHifz(JSON.parse(JSON.stringify(sound)))).toEqual(sound);
  const damaged = {
    lessons: [
      ...sound.lessons,
      { ...part('2:1-287'), day: 1, mark: 'clean' },
      { ...part('2:1-5'), day: 3.5, mark: 'clean' },
      7,
    ],
    rev: { '2026-01-01': { old: 'clean' }, 101: { old: 'clean', recent: 'known' } },
    sessions: ['115:1-2', '2:1-1000000000'].map((id) => ({ id, report: { ...report(), range: part(id) } })),
    strengths: [
      { surah: 1.5, from: 1, to: 2, box: 1, due: 0, lastAt: 0, sessions: 1 },
      { ...part('2:1-1000000000'), box: 1, due: 0, lastAt: 0, sessions: 1 },
    ],
    at: { ...part('2:1-5'), day: 1, step: 4, index: 0 },
  };
  expect(parseHifz(damaged)).toEqual({
    ...parseHifz(null),
    lessons: sound.lessons,
    rev: { 101: { old: 'clean' } },
  });

  const texts = new Map([[HIFZ_KEY as string, '{"lessons":']]);
  expect(memoryStorage(texts)(HIFZ_KEY).read()).toEqual(parseHifz(null));
  expect(texts.get(unreadableKey(HIFZ_KEY))).toBe('{"lessons":');
});

test('data from before there were lessons is migrated once', () => {
  const strengths = [{ ...part('78:1-99'), box: 1, due: 0, lastAt: 0, sessions: 1 }];
  const old: HifzState = { ...parseHifz(null), strengths };
  const taken = migrateLessons(old, { surah: 67, ayah: 40 }, 100);
  expect(mergePortions(taken.lessons)).toEqual(parts('67:1-30', '78:1-40'));
  expect(migrateLessons(taken, null, 200)).toBe(taken);
});

test('a juz or page is read back from its route, also from a damaged one', () => {
  const unit = { portions: parts('113:1-5', '114:1-6'), unit: 'juz:30' };
  expect(parseUnit(unitParams(unit, 1))).toEqual({ ...unit, part: 1, next: null });
  expect(unitParams(unit, 2)).toEqual({});
  expect(parseUnit({ portions: '[[1,2],[115,1,2],[2,5,1],[2,1,"5"],[2,1,5]]', part: '7' }).portions).toEqual(
    parts('2:1-5'),
  );
  expect(parseUnit({ portions: '{' })).toMatchObject({ portions: [], part: 0, unit: null });
});

test('so are the parts of a day, to be learned or recited', () => {
  const i18n = createI18n('en-US');
  const day: DayPart[] = [
    { ...part('114:1-6'), kind: 'new', mode: 'learn' },
    { ...part('67:1-30'), kind: 'old', mode: 'tasmi' },
  ];
  const first = parseDay(dayParams(day, 0));
  expect(first).toEqual({ parts: day, part: 0, current: day[0], next: day[1] });
  expect(day.map(dayRoute)).toEqual(['/hifz/learn', '/hifz/tasmi']);
  expect(dayLine(first, i18n)).toBe('Today · 1 of 2 · New');
  expect(dayNextLabel(first, i18n)).toMatch(/^Continue · Old: .+ · 1 to 30$/);

  const last = parseDay({ ...dayParams(day, 1), dayPart: '7' });
  expect([last.part, dayNextLabel(last, i18n), dayParams(day, 2)]).toEqual([1, '', {}]);
  expect(parseDay({ day: '[["new","listen",2,1,5],["old","tasmi",2,5,1],7]' }).parts).toEqual([]);
  expect(parseDay({ day: '[["new","learn",1.5,1,2]]' }).parts).toEqual([]);
  expect(dayLine(parseDay({}), i18n)).toBe('');
});
