import { createHash } from 'node:crypto';
import { expect, test } from 'vitest';
import { expandTokens, GreedyCtcDecoder } from './decoder';
import { encodePhonemeSpan, encodePhonemes } from './spelling';
import { BLANK_ID, TOKENS } from './tokens';

test('the classes have the order that the model was trained with', () => {
  expect(TOKENS).toHaveLength(251);
  expect([0, 31, 42, 130, 250].map((id) => TOKENS[id])).toEqual(['ؙ', 'َ', 'ءَ', 'نؙ', '<blank>']);
  expect(createHash('sha256').update(TOKENS.join(' ')).digest('hex')).toMatch(/^13bf9ed7bdd7161c/);
});

test('a text is spelled in the longest classes, and one that straddles two words belongs to both', () => {
  const spelled = (ids: number[] | null) => ids?.map((id) => TOKENS[id]);
  expect(spelled(encodePhonemes('ررَحمَاان'))).toEqual(['ررَ', 'ح', 'مَ', 'اا', 'ن']);
  expect(spelled(encodePhonemeSpan('ننننَااااس', 2, 7))).toEqual(['ننننَ', 'اااا']);
  expect(encodePhonemes('قل x')).toBeNull();
});

/** Frames of [class, its probability, a second class with the rest]. */
function decode(frames: readonly (readonly [id: number, chance: number, other?: number])[]) {
  const decoder = new GreedyCtcDecoder(TOKENS, BLANK_ID);
  const rows = new Float32Array(frames.length * TOKENS.length).fill(-30);
  for (const [frame, [id, chance, other = 0]] of frames.entries()) {
    rows[frame * TOKENS.length + other] = Math.log(1 - chance);
    rows[frame * TOKENS.length + id] = Math.log(chance);
  }
  const tokens = decoder.consume(rows, frames.length, TOKENS.length);
  return { tokens, open: decoder.pendingFrame, rest: decoder.flush(), frames: decoder.framesDecoded };
}

const [BEH, BI, BU] = ['ب', 'بِ', 'بُ'].map((symbol) => TOKENS.indexOf(symbol));

test('a sound ends at the blank or at another sound, and may follow itself after a blank', () => {
  const { tokens, open, rest, frames } = decode([
    [BEH, 0.9],
    [BEH, 0.8],
    [BLANK_ID, 0.9],
    [BEH, 0.9],
    [BI, 0.9],
  ]);
  expect(tokens.map(({ sym, frame }) => [sym, frame])).toEqual([
    ['ب', 0],
    ['ب', 3],
  ]);
  expect([open, rest[0].sym, frames]).toEqual([4, 'بِ', 5]);
});

test('margin and vowels come from the surest frame, and the vowels go with the last character', () => {
  const { rest } = decode([
    [BI, 0.6, BU],
    [BI, 0.8, BU],
    [BI, 0.7, BU],
  ]);
  expect(rest[0].margin).toBeCloseTo(0.6);
  expect(rest[0].vowels?.map((chance) => Number(chance.toFixed(2)))).toEqual([0, 0.2, 0.8]);
  const [letter, vowel] = expandTokens(rest);
  expect([letter.ch, letter.vowels, vowel.vowels]).toEqual(['ب', undefined, rest[0].vowels]);
});
