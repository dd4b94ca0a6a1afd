import { expect, test } from 'vitest';
import { Tracker } from '../following/tracker';
import { QuranCorpus } from '../quran/corpus';
import { costTable } from '../quran/costs';
import { corpus, corpusJson, recited, wordsOf } from '../testing/quran';
import { pausalPhonemes } from './pausal';
import { VerdictTracer } from './verdicts';
import { vowelMismatches } from './vowels';

const table = costTable();
const chars = (text: string, frame = 0, margin = 0.9) =>
  Array.from(text, (ch, i) => ({ ch, frame: frame + 5 * i, margin }));

function judge(surah: number, ayah: number, heard: ReturnType<typeof chars>, final = true) {
  const tracker = new Tracker(corpus, table, surah, corpus.ayahFirstWord(surah, ayah));
  tracker.feed(heard);
  return new VerdictTracer(tracker, table).verdicts(final);
}

/** The Quran cut into short surahs, 114 at a time: a tracker runs through all of its surah at each sound. */
function cutShort() {
  const ayahs = corpusJson.surahs.flatMap((surah) => surah.ayahs);
  const cut = (part: number) => Math.ceil((part * ayahs.length) / (PARTS * 114));
  return Array.from({ length: PARTS }, (_, part) => {
    const surahs = Array.from({ length: 114 }, (_, i) => {
      const own = ayahs.slice(cut(part * 114 + i), cut(part * 114 + i + 1));
      return { n: i + 1, name: '', nameEn: '', ayahs: own.map((ayah, a) => ({ ...ayah, n: a + 1 })) };
    });
    return new QuranCorpus({ v: 2, surahs });
  });
}
const PARTS = 12;

test('in a perfect reading of the whole Quran every word is right', () => {
  let words = 0;
  for (const part of cutShort())
    for (const { n, firstWord, ayahCount } of part.surahs) {
      const tracker = new Tracker(part, table, n, firstWord);
      const tracer = new VerdictTracer(tracker, table);
      for (let ayah = 1; ayah <= ayahCount; ayah++) {
        tracker.feed(chars(part.ayahPhonemes(n, ayah), 5 * tracker.heard.length));
        const verdicts = tracer.verdicts(true);
        expect(verdicts.filter(({ state, distance }) => state !== 'ok' || distance > 0)).toEqual([]);
        words += verdicts.filter((word) => word.ayah === ayah).length;
      }
    }
  expect(words).toBe(77_430);
});

test('an omitted word is skipped; a replaced one is wrong, or unsure when barely heard', () => {
  const words = wordsOf(2, 255);
  const states = (text: string, margin?: number) =>
    judge(2, 255, chars(text, 0, margin)).map(({ state }) => state);
  const missing = states(words.toSpliced(19, 1).join(''));
  expect([missing.indexOf('skipped'), new Set(missing)]).toEqual([19, new Set(['ok', 'skipped'])]);
  const other = words.with(19, 'ججَززِششُزز').join('');
  expect([states(other)[19], states(other, 0.34)[19]]).toEqual(['wrong', 'unsure']);
});

test('words near the cursor wait until more is heard or the reciter pauses', () => {
  const heard = chars(recited(112, 1, 2));
  expect(judge(112, 1, heard, false).map(({ state }) => state)).toEqual([
    'ok',
    'ok',
    'ok',
    'ok',
    'ok',
    'pending',
  ]);
  expect(judge(112, 1, heard).at(-1)?.state).toBe('ok');
});

test('after going back, only what is said again counts, and what lies ahead waits', () => {
  const words = wordsOf(2, 255);
  const again = judge(2, 255, chars([...words.slice(0, 20), ...words.slice(5, 12)].join(''))).map(
    ({ state }) => state,
  );
  expect(new Set(again.slice(0, 12))).toEqual(new Set(['ok']));
  expect(new Set(again.slice(12))).toEqual(new Set(['pending']));
});

test('a stop at a word is no mistake, and a wrong vowel inside it is counted', () => {
  expect(pausalPhonemes('كِتَاابُن', 'كِتَابٌ', false)).toBe('كِتَااب');
  expect(pausalPhonemes('عَلِۦۦمَںںں', 'عَلِيمًا', false)).toBe('عَلِۦۦمَاا');
  expect(pausalPhonemes('رَحمَتَن', 'رَحْمَةً', false)).toBe('رَحمَت');
  expect(pausalPhonemes('قَاالَ', 'قَالَ', false)).toBe('قَاال');
  expect(pausalPhonemes('قَاالَ', 'قَالَ', true)).toBeNull();

  const vowels = (said: string) => vowelMismatches(chars(said), 0, said, 'مَلِكِ', table);
  expect([vowels('مَلَكِ'), vowels('مَلِكُ'), vowels('مَلِكِ')].map(({ errors }) => errors)).toEqual([1, 0, 0]);
  expect(vowels('مَلَكِ').margin).toBe(0.9);
});
