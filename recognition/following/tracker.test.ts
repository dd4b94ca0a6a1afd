import { expect, test } from 'vitest';
import { costTable } from '../quran/costs';
import { corpus, recited, wordsOf } from '../testing/quran';
import { Tracker } from './tracker';

const chars = (text: string) => Array.from(text, (ch, i) => ({ ch, frame: 5 * i, margin: 0.9 }));

function follow(surah: number, ayah: number, ...heard: string[]) {
  const tracker = new Tracker(corpus, costTable(), surah, corpus.ayahFirstWord(surah, ayah));
  for (const text of heard) tracker.feed(chars(text));
  return tracker;
}

const cursor = (tracker: Tracker) => {
  const word = tracker.cursorWordIndex;
  return `${corpus.wordAyah[word]}:${corpus.wordInAyah[word]}`;
};

test('a perfect reading costs nothing and moves on by a character each time', () => {
  const tracker = follow(36, 1, recited(36, 1, 83));
  expect(tracker.trail).toEqual(Array.from({ length: tracker.len }, (_, i) => i + 1));
  expect([tracker.costs.at(-1), tracker.reachedEnd, tracker.lost, cursor(tracker)]).toEqual([
    0,
    true,
    false,
    '83:7',
  ]);
  expect(follow(36, 1).cursorWordIndex).toBe(corpus.ayahFirstWord(36, 1));
});

test.each([
  ['back in the ayah', recited(67, 1) + wordsOf(67, 2).slice(0, 9).join(''), 2, 10, '2:8'],
  ['back to the ayah before', recited(67, 1, 2), 1, 12, '1:8'],
  ['on to a later ayah', recited(67, 1), 20, 12, '20:14'],
])('a jump %s costs something, once', (_, first, ayah, price, place) => {
  const words = ayah === 2 ? wordsOf(67, 2).slice(0, 9).join('') : recited(67, ayah);
  const tracker = follow(67, 1, first, words);
  expect(tracker.costs.at(-1)).toBeGreaterThanOrEqual(price - 1);
  expect(tracker.costs.at(-1)).toBeLessThanOrEqual(price);
  expect(cursor(tracker)).toBe(place);
});

test('sounds that fit nowhere raise the cost, until the reciter counts as lost', () => {
  const tracker = follow(112, 1, recited(2, 282).slice(0, 23));
  expect(tracker.costRate()).toBeNull();
  tracker.feed(chars(recited(2, 282).slice(23, 150)));
  expect(tracker.costRate()).toBeGreaterThan(0.35);
  expect(tracker.lost).toBe(true);
});

test('retracted characters leave no trace', () => {
  const text = recited(67, 1, 12);
  for (const kept of [0, 5, 100, text.length - 3]) {
    const tracker = follow(67, 1, text);
    tracker.retract(text.length - kept);
    const fresh = follow(67, 1, text.slice(0, kept));
    expect([tracker.trail, tracker.costs, tracker.cursorCell, tracker.lost]).toEqual([
      fresh.trail,
      fresh.costs,
      fresh.cursorCell,
      fresh.lost,
    ]);
    for (const one of [tracker, fresh]) one.feed(chars(recited(67, 20)));
    expect(tracker.trail).toEqual(fresh.trail);
  }
});
