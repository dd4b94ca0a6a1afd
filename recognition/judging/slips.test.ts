import { expect, test } from 'vitest';
import { Tracker } from '../following/tracker';
import { costTable } from '../quran/costs';
import { EncoderFrames } from '../sound/encoder-frames';
import { corpus, wordsOf } from '../testing/quran';
import { slipHeadFromJson, wordSpansFromTrail } from './slips';
import { VerdictTracer } from './verdicts';

test('a head that listens for one value hears it in the frames of the right word', () => {
  const heard = wordsOf(2, 255).toSpliced(10, 7).slice(0, 20);
  const tracker = new Tracker(corpus, costTable(), 2, corpus.ayahFirstWord(2, 255));
  let frame = 0;
  for (const word of heard) tracker.feed(Array.from(word, (ch) => ({ ch, frame: frame++, margin: 0.9 })));
  const spans = wordSpansFromTrail(tracker);
  // Those that were left out take the frames between.
  expect(new Set(spans.map(({ word }) => word)).size).toBe(27);
  expect(spans.some(({ word, skipped }) => skipped && word === 14)).toBe(true);

  const frames = new EncoderFrames();
  const values = new Float32Array(frame * 512);
  for (let at = spans[6].a + 2; at < spans[6].b - 2; at++) values[at * 512] = 1;
  frames.push(values, frame, 0);
  const zeros = Array<number>(1024).fill(0);
  const head = slipHeadFromJson({
    mu: zeros,
    sd: zeros, // read as 1
    coef: zeros.with(512, 800), // the first value's maximum
    intercept: -400,
    thresholds: { strict: 0.5, high: 0.8 },
  });
  const tracer = new VerdictTracer(tracker, costTable());
  tracer.slips = { head, frames };
  const slipped = tracer.verdicts(true).filter(({ slip = 0 }) => slip > 0.5);
  expect(slipped.map(({ word }) => word)).toEqual([6]);
  expect(() => slipHeadFromJson({ ...head, mu: [1], sd: [], coef: [], thresholds: head })).toThrow(
    'got mu 1',
  );
});
