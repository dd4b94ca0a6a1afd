import { expect, test } from 'vitest';
import { barOverflow } from './bar';
import { followOffset, scrollerAyah, scrollerFraction } from './verse-list';
import { verseParts } from './verse-words';

const words = (arabic: string, cues?: number[]) => {
  const { tokens, mark } = verseParts(arabic, cues);
  return [tokens.map(({ text, cue }) => `${text}${cue}`).join(' '), mark];
};

test('signs around the words are no words, yet recitations count them', () => {
  expect(words('a b c')).toEqual(['a1 b2 c3', '']);
  expect(words('۞ a b')).toEqual(['a2 b3', '']);
  expect(words('۞\u00a0a b')).toEqual(['a1 b2', '']);
  expect(words('a b\u00a0۩')).toEqual(['a1 b2', '۩']);
  expect(words('a b ۩')).toEqual(['a1 b2', '']);
  expect(words('a b c', [0, 5])).toEqual(['a0 b5 c0', '']);
  expect(words('')).toEqual(['', '']);
});

test('the list scrolls only when the playing line leaves the visible part, and then well into it', () => {
  const band = { top: 100, bottom: 700 };
  expect(followOffset({ top: 300, bottom: 350 }, band, 1000)).toBeNull();
  expect(followOffset({ top: 101, bottom: 150 }, band, 1000)).toBe(1000 + 101 - 280);
  expect(followOffset({ top: 650, bottom: 700 }, band, 1000)).toBe(1000 + 650 - 280);
  expect(followOffset({ top: 650, bottom: 700 }, { top: 100, bottom: 219 }, 1000)).toBeNull();
  expect(followOffset({ top: 101, bottom: 150 }, band, 100)).toBe(0);
});

test('the scroller reaches both ends of a surah', () => {
  expect([-1, 0, 0.5, 1, 2].map((share) => scrollerAyah(share, 4))).toEqual([1, 1, 3, 4, 4]);
  expect([scrollerFraction(1, 286), scrollerFraction(286, 286), scrollerFraction(1, 1)]).toEqual([0, 1, 0]);
});

test('only items that the title leaves no room for go into the menu', () => {
  const items = [
    { id: 'meaning', width: 36 },
    { id: 'pageMark', width: 36 },
    { id: 'text', width: 42 },
  ] as const;
  expect(barOverflow(0, 100, items, 38)).toEqual([]); // not measured yet
  expect(barOverflow(220, 100, items, 38)).toEqual([]);
  expect(barOverflow(200, 100, items, 38)).toEqual(['meaning', 'pageMark']);
  expect(barOverflow(200, 900, items, 38)).toEqual(['meaning', 'pageMark', 'text']);
});
