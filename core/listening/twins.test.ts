import { expect, test } from 'vitest';
import { corpusJson } from '@/recognition/testing/quran';
import { fitCost, heardTokens, letters } from './heard-words';
import { TwinTracker } from './twin-tracker';
import { buildTwinIndex, twinIndexFrom } from './twins';
import { bookOf, type WordBook } from './word-book';

const quran = bookOf(corpusJson);

test('a shown word counts as heard from its middle on, however the recogniser splits the ayah', () => {
  const words = (...lengths: number[]) => lengths.map((length) => 'ب'.repeat(length));
  const heard = words(3, 4, 6, 5);
  expect(heardTokens(heard, words(3, 4, 4, 7), 1)).toBe(2);
  expect([-1, 99].map((at) => heardTokens(heard, heard, at))).toEqual([1, 4]);
  expect(heardTokens([], heard, 1)).toBe(0);
  expect(heardTokens(['۞', '۞', '۞', '۞'], words(1, 1, 1, 1, 1, 1), 1)).toBe(3);
  expect(letters('ٱلرَّحۡمَٰنِ ۚ')).toBe('ٱلرحمن');
});

test('heard sounds match best with the words that they came from', () => {
  const text = 'بِسمِللَااهِ';
  expect(fitCost('مِللَا', text)).toBe(0);
  expect(fitCost('ت', 'ط')).toBe(0.25);
  expect(fitCost('لكم', 'لكس')).toBe(1);
  expect([fitCost('', text), fitCost('abcde', '')]).toEqual([0, 5]);
});

test('the index finds passages that begin alike, in the whole Quran', () => {
  const index = buildTwinIndex();
  const other = { surah: 23, ayah: 9 };
  const twins = [29, 30, 31, 32, 33, 34].flatMap((ayah) =>
    (quran.words(70, ayah) ?? []).flatMap((_, word) => index.at({ surah: 70, ayah, word })),
  );
  const shared = twins.filter((twin) => twin.other.surah === 23 && twin.other.ayah <= other.ayah);
  expect(shared).toHaveLength(1);
  const [{ home, other: away, n }] = shared;
  expect(index.at(away)).toContainEqual({ n, home: away, other: home });
  // A refrain has no twins.
  expect(index.at({ surah: 55, ayah: 16, word: 0 })).toEqual([]);
});

/** Two ayahs that share five words and go on as differently as can be. */
const made: WordBook = {
  ayahCount: (surah) => (surah <= 2 ? 1 : 0),
  words: (surah, ayah) => {
    if (ayah !== 1 || surah > 2) return null;
    const shared = ['ب', 'ت', 'ث', 'ج', 'ح'];
    const own = surah === 1 ? ['ر', 'س', 'ع', 'ل'] : ['ك', 'ه', 'و', 'ي'];
    return [...shared, ...own].map((letter) => ({ text: letter, ph: letter.repeat(4) }));
  },
};
const twins = twinIndexFrom([
  { n: 5, home: { surah: 1, ayah: 1, word: 0 }, other: { surah: 2, ayah: 1, word: 0 } },
]);
const sounds = (surah: number, from: number, to: number) =>
  (made.words(surah, 1) ?? [])
    .slice(from, to)
    .map(({ ph }) => ph)
    .join('');

test('a slide into the twin is noticed after the shared words, and held', () => {
  const follow = (heard: string) => {
    const tracker = new TwinTracker(made, twins);
    tracker.settle(0);
    expect(tracker.cursor(2.4, { surah: 1, ayah: 1, word: 2 })).toEqual([]);
    expect(tracker.cursor(3, { surah: 1, ayah: 1, word: 3 })).toMatchObject([
      { type: 'twin-watch', twins: 1 },
    ]);
    return { tracker, told: tracker.phonemes(5, heard) };
  };
  const slid = follow(sounds(1, 3, 5) + sounds(2, 5, 8));
  expect(slid.told).toMatchObject([{ type: 'twin-jump', to: { surah: 2, ayah: 1, word: 5 } }]);
  expect([slid.tracker.accepts(16.9, 1), slid.tracker.accepts(17, 1)]).toEqual([false, true]);

  expect(follow(sounds(1, 3, 7)).told).toEqual([]); // too early to say
  const stayed = follow(sounds(1, 3, 9));
  expect(stayed.told).toMatchObject([{ type: 'twin-home' }]);
  expect(stayed.tracker.cursor(6, { surah: 1, ayah: 1, word: 4 })).toEqual([]); // settled for a while
});
