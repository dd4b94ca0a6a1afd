import { expect, test } from 'vitest';
import { bundledText, EVERY_AYAH } from './bundled-text';
import {
  TAJWEED_GROUPS,
  TAJWEED_RULES,
  type TajweedGroup,
  tajweedPlain,
  tajweedRuns,
  tajweedWords,
} from './tajweed';
import { bareAyah, cutEndMark } from './words';

const run = (text: string, group: string | null = null) => ({ text, group });
const JOINER = '\u200d';

test('the coloured words of every ayah are the words of the mushaf', () => {
  const text = bundledText('ar-madinah', 'ar-tajweed');
  const used = new Set<string | null>();
  for (const { surah, ayah } of EVERY_AYAH) {
    const markup = text.ayah('ar-tajweed', surah, ayah);
    const body = bareAyah(cutEndMark(text.ayah('ar-madinah', surah, ayah)).body);
    expect(bareAyah(tajweedPlain(markup))).toBe(body);
    const words = tajweedWords(bareAyah(markup)).map((runs) => {
      for (const { group } of runs) used.add(group);
      return runs.map((piece) => piece.text.replaceAll(JOINER, '')).join('');
    });
    expect(words.join(' ')).toBe(body);
  }
  expect(used).toEqual(new Set([null, ...TAJWEED_GROUPS]));
  expect(TAJWEED_RULES).toHaveLength(17);
});

test.each([
  [
    'a rule has the colour of its group',
    '{aا}{qد}{cو}',
    [run('ا', 'silent'), run('د', 'silent'), run('و', 'madd2')],
  ],
  ['an unknown rule has none', '{zا} {-د}', [run('ا'), run(' '), run('د')]],
  [
    'an empty run is none, and an open one goes on to the end',
    'و{a}{c}{iدا',
    [run('و'), run('دا', 'ghunnah')],
  ],
  ['a lone end stands as it is', 'ا}', [run('ا}')]],
  ['vowels go back to their letter', 'د{iَّن}', [run('دَّ'), run('ن', 'ghunnah')]],
  ['letters stay joined', 'ب{iم}', [run(`ب${JOINER}`), run(`${JOINER}م`, 'ghunnah')]],
  ['those that don’t join are left alone', 'ا{iم}ء', [run('ا'), run('م', 'ghunnah'), run('ء')]],
])('%s', (_, markup, runs) => {
  expect(tajweedRuns(markup)).toEqual(runs);
});

test.each<[surah: number, ayah: number, TajweedGroup, letters: string, string]>([
  [113, 1, 'silent', 'ٱ', 'ٱلفلق'],
  [1, 4, 'madd2', 'م', 'ملك'],
  [1, 2, 'madd246', 'ي', 'ٱلعلمين'],
  [110, 1, 'madd45', 'ا', 'جاء'],
  [1, 7, 'madd6', 'ا', 'ٱلضالين'],
  [113, 1, 'qalqalah', 'ق', 'ٱلفلق'],
  [113, 2, 'ikhfa', 'ن', 'من شر'],
  [2, 27, 'iqlab', 'ن', 'من بعد'],
  [112, 4, 'idgham', 'ن', 'يكن له'],
  [114, 6, 'ghunnah', 'نن', 'ٱلجنة وٱلناس'],
])('%i:%i has the colour of %s on %s in %s', (surah, ayah, group, letters) => {
  const runs = tajweedRuns(bundledText('ar-tajweed').ayah('ar-tajweed', surah, ayah));
  const coloured = runs.filter((each) => each.group === group).map(({ text }) => text);
  expect(coloured.join('').replace(/[^ء-يٱ]/g, '')).toBe(letters);
});

test('a rule that reaches over a space colours both words', () => {
  expect(tajweedWords('د{mا و}ر')).toEqual([
    [run('د'), run('ا', 'idgham')],
    [run('و', 'idgham'), run('ر')],
  ]);
  expect(tajweedWords(' د')).toEqual([[], [run('د')]]);
});
