import { expect, test } from 'vitest';
import { defaultSettings } from '@/core/document/document';
import { createI18n } from '@/core/text/i18n';
import { drillCourse } from './course';
import { hifzDay } from './day';
import { type HifzState, parseHifz } from './document';
import { drillNotes, parseDrill, withLearnedUpTo } from './drill';
import { doneView, lessonHead } from './lesson-view';
import { opensSurah, zidniWords } from './opening';
import { chosenPortions, openingChoice, recitedDays, reciteParams, unitSummary } from './portion-choice';
import { withKnown, withLesson, withProgress } from './records';
import { withRevision } from './revision';
import { portionText } from './route';
import { choiceOf, PRESETS, sizeOf, sizeOptions, withSetup } from './setup';
import {
  hifzJuzCells,
  hifzSurahRows,
  knownSwitch,
  lessonCard,
  revisionRows,
  tomorrowLine,
} from './side-view';

const i18n = createI18n();
const DAY = 20_000;
const PLAN = { unit: 'ayah', size: 5 } as const;
const side = (hifz: HifzState, day = DAY) => {
  const now = hifzDay(hifz, day, PLAN);
  const { kicker, title, start } = lessonCard(now, 3, i18n);
  return {
    lesson: `${kicker}: ${title}, ${start}`,
    revision: revisionRows(now, 'none', i18n).map(
      ({ body, done, open }) => `${body}${done ? ' ✓' : open ? ' ›' : ''}`,
    ),
    tomorrow: tomorrowLine(now, i18n),
  };
};

const NAAS = { surah: 114, from: 1, to: 6 };
const FALAQ = { surah: 113, from: 1, to: 5 };

test('the Quran tab’s side shows the lesson, its revision and tomorrow, from the first day on', () => {
  const first = parseHifz(null);
  expect(side(first)).toEqual({
    lesson: 'Today’s lesson · New: An-Naas, Start the lesson',
    revision: ['Begins after your first lesson', 'Begins when lessons are a week old'],
    tomorrow: 'New Al-Falaq 1–5 · Recent 6 ayahs',
  });
  const begun = withProgress(first, { ...NAAS, day: DAY, step: 1, index: 2 });
  expect(side(begun).lesson).toContain('Continue the lesson');
  expect(side(begun, DAY + 1).lesson).toContain('Start the lesson');

  const learned = withLesson(begun, NAAS, DAY, 'clean');
  expect(side(learned)).toEqual({
    lesson: 'Learned today · Next: Al-Falaq, Another lesson',
    revision: ['1 lesson · 6 ayahs, recited together ›', 'Begins when lessons are a week old'],
    tomorrow: 'New Al-Falaq 1–5 · Recent 6 ayahs',
  });
  const revised = withRevision(learned, DAY, 'recent', 'clean');
  expect(side(withLesson(revised, FALAQ, DAY, 'clean')).revision[0]).toBe(
    '1 lesson · 6 ayahs, recited together ✓', // not the one that was learned after it
  );
  const stumbled = withRevision(learned, DAY, 'recent', 'stumbled', [NAAS]);
  expect(side(stumbled).revision[0]).toMatch(/stumbled today: recite it again.* ›$/);
  expect(side(stumbled, DAY + 1).revision[0]).toMatch(/^Comes first today: An-Naas 1–6 · 1 lesson/);
  expect(side(learned, DAY + 8).revision).toEqual([
    'No lesson in the last seven days',
    'Today’s seventh · An-Naas 1–6 ›',
  ]);
  expect(side(stumbled, DAY + 8).revision[0]).toContain('An-Naas 1–6 · 1 lesson · 6 ayahs');
});

test('the map and its switches distinguish known ayahs from learned ones', () => {
  const juz30 = { surah: 78, from: 1, to: 40 };
  const learned = withLesson(parseHifz(null), NAAS, DAY, 'clean');
  const known = withKnown(learned, [juz30, NAAS], true, DAY);
  expect(hifzJuzCells(known.lessons, i18n)[29]).toMatchObject({
    state: 'some',
    spoken: 'Juz 30, In progress',
  });
  expect(knownSwitch(known.lessons, [NAAS])).toEqual({ on: true, fixed: true });
  expect(knownSwitch(known.lessons, [juz30])).toEqual({ on: true, fixed: false });
  expect(knownSwitch(known.lessons, [juz30, FALAQ])).toEqual({ on: false, fixed: false });

  const rows = (state: HifzState) =>
    hifzSurahRows(hifzDay(state, DAY, PLAN), i18n).rows.map(({ name }) => name);
  expect(rows(learned).slice(0, 2)).toEqual(['An-Naas', 'Al-Falaq']);
  expect(rows(learned)).toHaveLength(8);
});

test('each learner begins with a lesson of his own, and keeps what the sheet doesn’t ask', () => {
  const hifz = { ...defaultSettings().hifz, newAyahs: 7 };
  const choice = choiceOf(hifz);
  expect(sizeOptions(choice, i18n).map(({ value }) => value)).toEqual(
    ['ayah:3', 'ayah:5', 'ayah:7', 'ayah:10', 'half', 'page'], // biome-ignore format: one line
  );
  const half = { ...choice, ...sizeOf('half') };
  expect(withSetup(hifz, half)).toMatchObject({
    lessonUnit: 'half',
    newAyahs: 7,
    showMeaning: true,
    setup: true,
  });
  const child = withSetup(hifz, { ...choice, ...PRESETS.child });
  expect(child).toMatchObject({ newAyahs: 3, repeats: 10, showMeaning: false });
  expect(withSetup({ ...child, showMeaning: true }, choiceOf(child)).showMeaning).toBe(true);
});

test('the texts above a lesson and at its end', () => {
  const recent = { kind: 'recent', parts: [NAAS, FALAQ] } as const;
  expect(lessonHead({ ...recent, part: 1 }, i18n).subtitle).toBe('Part 2 of 2 · Al-Falaq 1–5');
  expect(lessonHead({ ...recent, part: null }, i18n).subtitle).toBe('2 portions · 11 ayahs');
  const done = { kind: 'new', parts: [NAAS], overruled: false, next: FALAQ, repeats: 3 } as const;
  for (const kind of ['new', 'recent'] as const)
    expect(doneView({ ...done, kind, mark: 'stumbled' }, i18n)).toMatchObject({
      title: 'Not yet',
      again: true,
    });
  expect(doneView({ ...done, mark: 'prompted' }, i18n)).toMatchObject({
    line: 'An-Naas 1–6 · With a prompt',
    rows: [{}, { name: 'Next · Al-Falaq 1–5', detail: '5 ayahs · about 10 min' }],
  });
  expect([{ ...NAAS, surah: 9 }, { ...NAAS, from: 2 }, NAAS].map(opensSurah)).toEqual([false, false, true]);
  expect(zidniWords('وَقُل رَّبِّ زِدْنِى عِلْمًا \u06da')).toBe('رَّبِّ زِدْنِى عِلْمًا');
});

test('a portion to recite is chosen by surah, juz or page, the last one first', () => {
  expect(reciteParams(openingChoice(null))).toBeNull();
  const last = { surah: 2, from: 255, to: 257, clean: 3, prompted: 0, corrected: 0, at: 0 };
  const choice = openingChoice(last);
  expect(choice).toMatchObject({ juz: 3, page: 42 });
  expect(reciteParams(choice)).toEqual({ surah: '2', from: '255', to: '257' });
  const juz = { ...choice, way: 'juz', juz: 30 } as const;
  expect(chosenPortions(juz)).toHaveLength(37);
  expect(reciteParams(juz)).toMatchObject({ surah: '78', part: '0', unit: 'juz:30' });
  expect(unitSummary(juz, i18n)).toMatchObject({
    line: '564 ayahs in 37 surahs, recited one after another · pages 582 to 604',
    more: '… and 31 more',
  });
  expect(unitSummary({ ...choice, way: 'page' }, i18n)).toMatchObject({
    line: '4 ayahs · Juz 3',
    more: null,
  });
  expect(recitedDays([], DAY)).toEqual(Array(14).fill(false));
  const named = [last, { ...last, to: 255 }].map((portion) => portionText(portion, i18n));
  expect(named).toEqual(['Al-Baqara · 255 to 257', 'Al-Baqara 255']);
});

test('ayahs to practise are read from a route, also from a damaged one', () => {
  expect(parseDrill({})).toMatchObject({ surah: 67, ayahs: [1] });
  expect(parseDrill({ surah: '200', from: '4', to: '2' })).toMatchObject({ surah: 114, ayahs: [4] });
  expect(parseDrill({ surah: '67', to: '7', list: '5,3,3,99' }).ayahs).toEqual([3, 5]);
  expect(parseDrill({ surah: '67', to: '2', list: 'x' }).ayahs).toEqual([1, 2]);
  expect(parseDrill({ surah: '112', from: '2' }, true)).toMatchObject({ from: 2, to: 4 });

  const { hifz } = defaultSettings();
  const mulk = parseDrill({ surah: '67', to: '7' });
  const learned = withLearnedUpTo(hifz, mulk, [1, 5]);
  expect(learned.learnedUpTo).toEqual({ surah: 67, ayah: 5 });
  expect(withLearnedUpTo(learned, mulk, [3])).toBe(learned);
  expect(withLearnedUpTo(learned, parseDrill({ surah: '2' }), [])).toBe(learned);
  expect(withLearnedUpTo(learned, parseDrill({ surah: '2' }), [1]).learnedUpTo).toEqual({
    surah: 2,
    ayah: 1,
  });
});

test('a drill shows its place, and what is joined next', () => {
  const plan = { repeats: 3, breathGroups: true, joinRepeats: 1 };
  const course = drillCourse([2, 3, 5, 6], () => [], plan);
  const notes = course.flatMap((stop, at) => (stop.kind === 'ayah' ? [drillNotes(course, at, i18n)] : []));
  expect(notes).toEqual([
    { place: 'Ayah 1 of 4', next: null },
    { place: 'Ayah 2 of 4', next: 'Next: 2 and 3 together, from memory, before ayah 5.' },
    { place: 'Ayah 3 of 4', next: null },
    { place: 'Ayah 4 of 4', next: 'Next · Ayahs 5 and 6 together' },
  ]);
});
