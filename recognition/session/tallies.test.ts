import { expect, test } from 'vitest';
import {
  type AyahTally,
  accumulateSnapshot,
  ayahMeetsGate,
  bridgeGapAyahs,
  buildFinalSequence,
  newlyEligibleAyahs,
} from './tallies';

const tally = (ayah: number, counts: Partial<AyahTally>): AyahTally => ({
  surah: 2,
  ayah,
  ok: 0,
  unsure: 0,
  wrong: 0,
  skipped: 0,
  pending: 0,
  words: 3,
  firstSeen: ayah,
  ...counts,
});

test.each([
  [{ ok: 1, unsure: 1 }, true],
  [{ ok: 1 }, false], // of three words two are needed
  [{ ok: 1, words: 1 }, true],
  [{ ok: 3, wrong: 4, words: 6 }, false],
  [{ words: 0 }, false],
])('an ayah with %j counts as recited: %s', (counts, recited) => {
  expect(ayahMeetsGate(tally(1, counts))).toBe(recited);
});

test('words are added up, and ayahs keep the order in which they were heard', () => {
  const kept = new Map([['2:9', tally(9, { ok: 3, firstSeen: 0 })]]);
  accumulateSnapshot(
    kept,
    new Map([
      ['2:3', tally(3, { ok: 2 })],
      ['2:9', tally(9, { wrong: 1 })],
    ]),
  );
  expect(kept.get('2:9')).toMatchObject({ ok: 3, wrong: 1 });
  expect(newlyEligibleAyahs(kept, new Set()).map(({ ayah }) => ayah)).toEqual([9, 3]);
  expect(newlyEligibleAyahs(kept, new Set(['2:9'])).map(({ ayah }) => ayah)).toEqual([3]);
});

test('a short ayah between two recited ones may count with them, a long one or two in a row not', () => {
  const recited = [tally(4, { ok: 3 }), tally(6, { ok: 3 })];
  const ayahs = (between: AyahTally[]) =>
    bridgeGapAyahs(recited, [...recited, ...between]).map(({ ayah }) => ayah);
  expect(ayahs([tally(5, { ok: 1 })])).toEqual([4, 5, 6]);
  expect(ayahs([tally(5, { ok: 1, words: 4 })])).toEqual([4, 6]);
  expect(ayahs([tally(5, {})])).toEqual([4, 6]);
  expect(ayahs([tally(7, { ok: 1 }), tally(8, { ok: 1 })])).toEqual([4, 6]);
});

test('the end lists what was recited, or the closest ayah, or nothing', () => {
  const closest = { surah: 20, ayah: 1, distance: 0.3, how: 'whole-ayah' } as const;
  const partly = tally(1, { ok: 1, unsure: 1 });
  expect(buildFinalSequence([partly, tally(2, {})], closest).confidence).toBeCloseTo(2 / 3);
  expect(buildFinalSequence([], closest)).toEqual({
    verses: [{ surah: 20, ayah: 1, confidence: 0.7 }],
    confidence: 0.7,
  });
  expect(buildFinalSequence([], null)).toEqual({ verses: [], confidence: 0 });
});
