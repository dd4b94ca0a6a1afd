import { expect, test } from 'vitest';
import type { WordVerdict } from '../judging/verdict';
import { type CorrectionAction, CorrectionController, type CorrectionPhase } from './controller';
import { possibleWordIssues } from './word-issues';

const PLACE = { surah: 2, ayah: 255, word: 9 };

const word = (place: number, changes: Partial<WordVerdict> = {}): WordVerdict => ({
  surah: 2,
  ayah: 255,
  word: place,
  wordIndex: 5000 + place,
  state: 'ok',
  distance: 0,
  heardRatio: 1,
  margin: 0.9,
  vowelErrors: 0,
  vowelMargin: 0,
  ...changes,
});

/** Five words, the third of them changed. */
const ayah = (changes: Partial<WordVerdict> = {}) =>
  [0, 1, 2, 3, 4].map((k) => word(k, k === 2 ? changes : {}));
const SKIPPED = { state: 'skipped', distance: 1, heardRatio: 0, margin: 0 } as const;

test.each([
  ['left out', SKIPPED, 'possible_omission'],
  ['another word', { state: 'wrong', distance: 0.6, margin: 0.8, heardRatio: 1.5 }, 'possible_substitution'],
  ['another word, barely heard', { state: 'wrong', distance: 0.6, margin: 0.79 }, undefined],
  ['a false vowel', { distance: 0.05, vowelErrors: 1, vowelMargin: 0.05 }, 'possible_vowel'],
  ['said twice', { gop: -0.5, repGain: 5 }, 'possible_repetition'],
  ['not judged yet', { state: 'pending', distance: 0.9 }, undefined],
] as const)('%s: %s', (_, changes, kind) => {
  expect(possibleWordIssues(ayah(changes))[0]?.kind).toBe(kind);
});

test("an ayah's first and last word are never called wrong, nor one beside a doubtful word", () => {
  expect(possibleWordIssues([word(0, SKIPPED), word(1), word(2, SKIPPED)])).toEqual([]);
  expect(possibleWordIssues([word(0), word(1, { margin: 0.5 }), word(2, SKIPPED), word(3)])).toEqual([]);
});

function correcting() {
  const controller = new CorrectionController();
  controller.setMode('correction');
  return controller;
}

/** Brings a controller to a phase, with the third word left out. */
function inPhase(phase: CorrectionPhase) {
  const controller = correcting();
  if (phase === 'idle') return controller;
  controller.settle(ayah(SKIPPED), PLACE);
  if (phase !== 'error') controller.act('retry');
  if (phase === 'corrected') for (const frame of [0, 12]) controller.observe(ayah(), PLACE, frame);
  return controller;
}

const LEADS_TO: Record<CorrectionPhase, Partial<Record<CorrectionAction, string>>> = {
  idle: {},
  error: {
    retry: 'retrying null',
    dismiss: 'idle dismissed',
    review_later: 'idle deferred',
    close: 'idle deferred',
  },
  retrying: { stop_retry: 'error null', review_later: 'idle deferred', close: 'idle deferred' },
  corrected: {
    retry: 'retrying null',
    review_later: 'idle corrected',
    close: 'idle corrected',
    continue: 'idle corrected',
  },
};
const ACTIONS = ['retry', 'stop_retry', 'dismiss', 'review_later', 'close', 'continue'] as const;

test.each(Object.keys(LEADS_TO) as CorrectionPhase[])(
  'each action does in phase "%s" what it may',
  (phase) => {
    for (const action of ACTIONS) {
      const controller = inPhase(phase);
      const before = controller.state;
      expect(before.phase).toBe(phase);
      const expected = LEADS_TO[phase][action];
      expect(controller.act(action)).toBe(expected !== undefined);
      const { outcome, attempt, issue } = controller.state;
      if (!expected) expect(controller.state).toBe(before);
      else expect([`${controller.state.phase} ${outcome}`, attempt]).toEqual([expected, before.attempt + 1]);
      if (expected?.startsWith('idle') && issue) expect(controller.raise(issue, PLACE)).toBe(false);
    }
  },
);

test('an issue must hold for half a second, of the same kind and without a gap', () => {
  const controller = correcting();
  const observe = (frame: number, changes?: Partial<WordVerdict>) =>
    controller.observe(ayah(changes), PLACE, frame);
  const wrong = { state: 'wrong', distance: 0.8 } as const;
  expect([observe(100, SKIPPED), observe(111, SKIPPED), observe(112, wrong), observe(123, wrong)]).toEqual(
    Array(4).fill(false),
  );
  expect([observe(124), observe(130, SKIPPED), observe(142, SKIPPED)]).toEqual([false, false, true]);
  expect(controller.state).toMatchObject({ phase: 'error', issue: { word: 2 }, resume: PLACE });
});

test('a pause raises what was not seen before, and a word said twice is only noted', () => {
  const controller = correcting();
  controller.observe(ayah(SKIPPED), PLACE, 0);
  expect(controller.settle(ayah(SKIPPED), PLACE)).toBe(false); // its neighbours were judged already
  expect(controller.settle(ayah({ gop: 0, repGain: 9 }), PLACE)).toBe(false);
  expect([controller.takeNotes().length, controller.takeNotes().length]).toEqual([1, 0]);
  controller.reset();
  expect(controller.settle(ayah(SKIPPED), PLACE)).toBe(true);
});

test('while only following, nothing is raised', () => {
  const controller = new CorrectionController();
  expect([controller.settle(ayah(SKIPPED), PLACE), controller.observe(ayah(SKIPPED), PLACE, 0)]).toEqual([
    false,
    false,
  ]);
});
