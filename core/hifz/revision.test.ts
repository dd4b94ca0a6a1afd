import { expect, test } from 'vitest';
import { SURAHS } from '@/core/quran/surahs';
import { ayahIndex, juzPortions, type Portion, portionAyahs } from '@/core/quran/units';
import { type HifzState, parseHifz } from './document';
import { nextLesson } from './lessons';
import { ayahsCovered } from './portions';
import { withKnown, withLesson } from './records';
import { revisionStatus, revisionsDue, revisionToday, withRevision } from './revision';

const surah = (n: number): Portion => ({ surah: n, from: 1, to: SURAHS[n - 1].ayahs });
const [NAAS, FALAQ, IKHLAAS] = [surah(114), surah(113), surah(112)];
const FIRST = 20_000;
const knowing = (portions: readonly Portion[]) => withKnown(parseHifz(null), portions, true, FIRST - 1);

const KNOWN = {
  'five juz': [26, 27, 28, 29, 30].flatMap(juzPortions),
  'one long surah': [surah(2)],
  nothing: [],
};
const EVERY_DAY = () => true;
const WEEKDAYS = (day: number) => ![2, 3].includes(day % 7);
const NEVER = () => false;

/** A year of somebody who rests on one day of the week: how long an ayah waited at most, and the fullest day. */
function year(
  known: readonly Portion[],
  learnsOn: (day: number) => boolean,
  restsOn: number | null,
  stumbles = false,
) {
  let hifz = knowing(known);
  const revised = new Map<number, number>();
  let [longest, fullest] = [0, 0];
  for (let day = FIRST; day < FIRST + 365; day += 1) {
    const lesson = learnsOn(day) && nextLesson(hifz.lessons, { unit: 'ayah', size: 5 });
    if (day % 7 === restsOn) continue;
    if (lesson) hifz = withLesson(hifz, lesson, day, 'clean');
    for (const kind of ['recent', 'old'] as const) {
      const parts = revisionToday(hifz, day, kind);
      for (const { surah, from, to } of parts) {
        for (let at = ayahIndex(surah, from); at <= ayahIndex(surah, to); at += 1) {
          longest = Math.max(longest, day - (revised.get(at) ?? day));
          revised.set(at, day);
        }
      }
      if (kind === 'old') fullest = Math.max(fullest, portionAyahs(parts) / usual(hifz));
      hifz = stumbles
        ? withRevision(hifz, day, kind, 'stumbled', parts)
        : withRevision(hifz, day, kind, 'clean');
    }
  }
  const waiting = [...revised.values()].map((day) => FIRST + 365 - day);
  return {
    longest: Math.max(longest, ...waiting),
    fullest,
    forgotten: ayahsCovered(hifz.lessons) - revised.size,
  };
}

/** A seventh, or a few short surahs. */
const usual = ({ lessons }: HifzState) => Math.max(15, ayahsCovered(lessons) / 7);

test.each([
  ['five juz', 'no lessons', NEVER],
  ['five juz', 'a lesson a day', EVERY_DAY],
  ['five juz', 'lessons on weekdays', WEEKDAYS],
  ['one long surah', 'no lessons', NEVER],
  ['nothing', 'a lesson a day', EVERY_DAY],
  ['nothing', 'lessons on weekdays', WEEKDAYS],
] as const)(
  'a year with %s known and %s: nothing is forgotten, whatever day is off',
  (known, _, learnsOn) => {
    for (const restsOn of [null, 0, 1, 2, 3, 4, 5, 6]) {
      const { longest, fullest, forgotten } = year(KNOWN[known], learnsOn, restsOn);
      expect(forgotten).toBe(0);
      expect(longest).toBeLessThanOrEqual(10);
      expect(fullest).toBeLessThanOrEqual(2);
    }
  },
);

test('a user who always stumbles still gets through everything, and never has too much in a day', () => {
  const { longest, fullest, forgotten } = year(KNOWN['five juz'], NEVER, 5, true);
  expect(forgotten).toBe(0);
  expect(longest).toBeLessThanOrEqual(14);
  expect(fullest).toBeLessThanOrEqual(2);
});

test('after days off the revision goes on where it ended, with a little more a day', () => {
  let hifz = knowing(KNOWN['five juz']);
  const sizes: number[] = [];
  const gone: Portion[] = [];
  for (const day of [0, 1, 2, 6, 7, 8]) {
    const share = revisionToday(hifz, FIRST + day, 'old');
    sizes.push(Math.round(((7 * portionAyahs(share)) / ayahsCovered(hifz.lessons)) * 10) / 10);
    gone.push(...share);
    hifz = withRevision(hifz, FIRST + day, 'old', 'clean');
  }
  expect(sizes).toEqual([0.9, 1, 1, 1.3, 1.4, 1.4]);
  expect(ayahsCovered(gone)).toBe(portionAyahs(gone)); // nothing twice
});

test('a revision that was left overnight skips nothing, though the share of the new day is larger', () => {
  const known = withRevision(knowing(KNOWN['one long surah']), FIRST, 'old', 'clean');
  const [evening] = revisionToday(known, FIRST + 1, 'old');
  const hifz = withRevision(known, FIRST + 2, 'old', 'clean', [], FIRST + 1);
  expect(revisionToday(hifz, FIRST + 2, 'old')).toEqual([evening]);
  expect(revisionToday(hifz, FIRST + 3, 'old')[0].from).toBe(evening.to + 1);
});

test('what was learned while the phone’s clock was far ahead is revised with the old', () => {
  const hifz = withLesson(parseHifz(null), NAAS, FIRST + 400, 'clean');
  expect(revisionToday(hifz, FIRST, 'old')).toEqual([NAAS]);
});

test('a day’s share stays as it was begun, whatever is learned or marked as known on that day', () => {
  const morning = withLesson(knowing(KNOWN['five juz']), surah(1), FIRST - 1, 'clean');
  const share = revisionToday(morning, FIRST, 'old');
  const more = withKnown(morning, [surah(2)], true, FIRST);
  expect(revisionToday(more, FIRST, 'old')).toEqual(share);

  const revised = withRevision(withRevision(more, FIRST, 'old', 'clean'), FIRST, 'recent', 'clean');
  const evening = withLesson(revised, { surah: 3, from: 1, to: 5 }, FIRST, 'clean');
  expect(revisionToday(evening, FIRST, 'old')).toEqual(share);
  expect(revisionToday(evening, FIRST, 'recent')).toEqual([surah(1)]);
  expect(revisionToday(evening, FIRST + 1, 'recent')).toHaveLength(2);
  expect(revisionToday(evening, FIRST + 1, 'old')[0].surah).toBeGreaterThan(share[0].surah);
});

test('what stumbled before a flight west comes first after it, however the day before goes', () => {
  const learned = withLesson(withLesson(parseHifz(null), NAAS, FIRST, 'clean'), IKHLAAS, FIRST, 'clean');
  const flown = withRevision(learned, FIRST + 3, 'recent', 'stumbled', [NAAS]);
  const clean = withRevision(flown, FIRST + 2, 'recent', 'clean', [NAAS, IKHLAAS]);
  const stumbled = withRevision(clean, FIRST + 2, 'recent', 'stumbled', [IKHLAAS]);
  const mended = withRevision(stumbled, FIRST + 2, 'recent', 'clean', [NAAS, IKHLAAS]);
  expect([clean, stumbled].map(({ again }) => again.recent?.portions)).toEqual([[NAAS], [IKHLAAS, NAAS]]);
  for (const hifz of [clean, stumbled, mended]) {
    expect(revisionStatus(hifz, FIRST + 4, 'recent')).toBe('again');
    const home = withRevision(hifz, FIRST + 4, 'recent', 'clean');
    expect(revisionStatus(home, FIRST + 5, 'recent')).toBe('due');
  }
});

test('a revised day that comes again after a flight west shows what was revised last, and how that went', () => {
  const known = knowing(KNOWN['five juz']);
  const first = withRevision(known, FIRST, 'old', 'stumbled', revisionToday(known, FIRST, 'old'));
  const share = revisionToday(first, FIRST + 1, 'old');
  const flown = withRevision(first, FIRST + 1, 'old', 'clean');
  expect(revisionStatus(flown, FIRST, 'old')).toBe('done');
  expect(revisionToday(flown, FIRST, 'old')).toEqual(share);
});

test('what stumbled comes first on the next days until it goes well, and no surah is listed twice', () => {
  let hifz = withLesson(withLesson(parseHifz(null), NAAS, FIRST, 'clean'), FALAQ, FIRST, 'clean');
  hifz = withRevision(hifz, FIRST + 1, 'recent', 'stumbled', [{ ...NAAS, from: 2, to: 3 }]);
  expect(revisionStatus(hifz, FIRST + 1, 'recent')).toBe('stumbled');
  expect(revisionStatus(hifz, FIRST + 2, 'recent')).toBe('again');
  expect(revisionsDue(hifz, FIRST + 2)).toEqual([NAAS, FALAQ].map((part) => ({ ...part, kind: 'recent' })));
  hifz = withRevision(hifz, FIRST + 2, 'recent', 'clean');
  expect(revisionStatus(hifz, FIRST + 2, 'recent')).toBe('done');
  expect(revisionStatus(hifz, FIRST + 3, 'recent')).toBe('due');
  expect(Object.keys(withRevision(hifz, FIRST + 16, 'old', 'clean').rev)).toEqual([String(FIRST + 16)]);

  // The rest of the round goes on beside it.
  let old = knowing([NAAS, FALAQ, IKHLAAS]);
  old = withRevision(old, FIRST, 'old', 'stumbled', [IKHLAAS]);
  expect(revisionToday(old, FIRST + 1, 'old')).toEqual([IKHLAAS, FALAQ]);
});
