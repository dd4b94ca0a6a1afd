import { expect, test } from 'vitest';
import type { RecitationMessage } from './messages';
import { DEFAULT_POLICY, HIFZ_LADDERS, type PolicyOptions, PromptPolicy } from './prompt-policy';

/** Every ayah has seven words. Begins at 2:1, word 0. */
function reciting(options: Partial<PolicyOptions> = {}) {
  const policy = new PromptPolicy({ ...DEFAULT_POLICY, ...options }, () => 7);
  const hear = (message: RecitationMessage) => policy.event(message).map(({ kind }) => kind);
  const at = (t: number, word: number, ayah = 1) =>
    hear({ type: 'cursor', t, surah: 2, ayah, word, total: 7 });
  const tick = (t: number) => policy.tick(t).map(({ kind }) => kind);
  return { policy, hear, at, tick, begin: () => hear({ type: 'located', t: 0, surah: 2, ayah: 1, word: 0 }) };
}

test('help comes step by step during silence, later at the end of an ayah, and starts over after each word', () => {
  const { tick, at, begin, hear, policy } = reciting({ ladderSeconds: HIFZ_LADDERS.standard });
  expect(tick(60)).toEqual([]); // nobody has begun
  policy.reset();
  begin();
  at(1, 2);
  const quiet = [4.9, 5, 7, 9.9, 10, 13, 30].map(tick);
  expect(quiet).toEqual([[], ['tick'], ['hint'], [], ['stall'], ['reveal'], []]);
  expect(policy.state).toMatchObject({ stalled: true, ladderStep: 4, quietFor: 29 });

  at(31, 3);
  expect(policy.state).toMatchObject({ stalled: false, ladderStep: 0 });
  expect(tick(44)).toEqual(['tick', 'hint', 'stall', 'reveal']); // the phone was busy meanwhile
  hear({ type: 'phonemes', t: 45, text: 'a voice, though no new word' });
  expect(tick(45.3)).toEqual([]);
  expect(policy.state.ladderStep).toBe(0);

  at(50, 6); // the last word
  expect([54.9, 55].map(tick)).toEqual([[], ['tick']]);
});

test('without the ladder there is one prompt for each silence', () => {
  const { tick, at, begin } = reciting();
  begin();
  at(1, 2);
  expect([5.4, 5.5, 9].map(tick)).toEqual([[], ['stall'], []]);
  at(9.5, 4);
  at(10, 6);
  expect([15.4, 15.5].map(tick)).toEqual([[], ['stall']]);
});

test.each<[string, [t: number, word: number][], string[]]>([
  [
    'four words left out',
    [
      [3, 1],
      [4, 5],
    ],
    ['skip'],
  ],
  [
    'three words',
    [
      [3, 1],
      [4, 4],
    ],
    [],
  ],
  ['a leap right after the place was found', [[1, 5]], []],
  [
    'a leap that was taken back',
    [
      [3, 1],
      [4, 5],
      [4.2, 1],
    ],
    [],
  ],
  [
    'a leap of which a little was taken back',
    [
      [3, 1],
      [4, 5],
      [4.2, 2],
    ],
    ['skip'],
  ],
])('%s', (_, cursors, prompts) => {
  const { tick, at, begin } = reciting();
  begin();
  for (const [t, word] of cursors) at(t, word);
  expect([...tick(4.5), ...tick(4.6), ...tick(4.9)]).toEqual(prompts);
});

test('going back, straying and mistakes each give a prompt', () => {
  const { hear, at, tick, begin, policy } = reciting({ hesitationSeconds: 1 });
  expect(hear({ type: 'lost', t: 0 })).toEqual([]);
  begin();
  at(3, 4);
  expect([at(3.9, 3), at(4, 2), at(4.5, 1)]).toEqual([[], ['hesitate'], []]);
  expect(hear({ type: 'flag', t: 5, kind: 'possible_vowel', surah: 2, ayah: 1, word: 0 })).toEqual([]);
  expect(policy.event({ type: 'flag', t: 5, kind: 'possible_omission', surah: 2, ayah: 1, word: 3 })).toEqual(
    [{ t: 5, kind: 'flag', detail: 'possible_omission 2:1@3', surah: 2, ayah: 1, word: 2 }],
  );
  expect(hear({ type: 'idle', t: 6, reason: 'silent' })).toEqual([]);
  expect(hear({ type: 'idle', t: 6, reason: 'lost' })).toEqual(['lost']);
  expect(hear({ type: 'verse', t: 7, surah: 3, ayah: 2, confidence: 1 })).toEqual(['jump']);
  expect(at(8, 6)).toEqual([]); // of the surah before
  expect(policy.state).toMatchObject({ surah: 3, ayah: 2 });
  hear({ type: 'lost', t: 8.9 }); // it has just been found, and may be misheard
  expect([12.8, 12.9].map(tick)).toEqual([['stall'], ['lost']]);
});
