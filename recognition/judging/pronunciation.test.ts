import { expect, test } from 'vitest';
import { FramePosteriors } from '../sound/posteriors';
import { forcedLogLik, GOP_FLOOR, pairScores, wordGop } from './pronunciation';

const BLANK = 2;

/** Five frames over the classes 0, 1 and the blank. */
const rows = [
  [0.7, 0.1, 0.2],
  [0.3, 0.2, 0.5],
  [0.1, 0.6, 0.3],
  [0.4, 0.4, 0.2],
  [0.2, 0.1, 0.7],
];

function heard() {
  const posteriors = new FramePosteriors(3, 8);
  posteriors.push(Float32Array.from(rows.flat(), Math.log), rows.length, 0);
  return posteriors;
}

/** The best of all ways through the frames that say these labels. */
function bestWay(labels: readonly number[]) {
  let best = -Infinity;
  for (let way = 0; way < 3 ** rows.length; way++) {
    const classes = rows.map((_, frame) => Math.floor(way / 3 ** frame) % 3);
    const said = classes.filter((id, i) => id !== BLANK && id !== classes[i - 1]);
    if (said.join() !== labels.join()) continue;
    best = Math.max(
      best,
      classes.reduce((sum, id, frame) => sum + Math.log(rows[frame][id]), 0),
    );
  }
  return best;
}

test.each([[[]], [[0]], [[0, 1]], [[1, 0]], [[0, 0]], [[0, 1, 0]], [[1, 1, 1]]])(
  'the best way to say %j is the best of all',
  (labels) => {
    expect(forcedLogLik(heard(), labels, 0, 5, BLANK)).toBeCloseTo(bestWay(labels), 5);
  },
);

test('scores need their frames, and never fall below the floor', () => {
  const posteriors = heard();
  expect(wordGop(posteriors, [0, 1, 0, 1, 0, 1], 0, 3)).toMatchObject({ gop: GOP_FLOOR });
  expect(wordGop(posteriors, [0], 0, 6)).toBeNull();
  posteriors.push(Float32Array.from(rows.flat(), Math.log), rows.length, 5);
  expect([posteriors.firstFrame, posteriors.has(1, 4), posteriors.has(2, 10)]).toEqual([2, false, true]);
  expect(pairScores(posteriors, { wordTokens: 1, once: [0, 1], twice: [0, 0, 1, 0, 1] }, 6, 9)?.repGain).toBe(
    GOP_FLOOR,
  );
  posteriors.push(new Float32Array(3), 1, 40);
  expect([posteriors.firstFrame, posteriors.endFrame]).toEqual([40, 41]);
});
