import { expect, test } from 'vitest';
import { falakLayout, maxWordsHeight } from './layout';
import { boxOnStage } from './marks';
import { FALAK } from './render';
import { FALAK_TABLET } from './renders';

const LABEL_SIZE = 15;
const bars = { top: 90, right: 0, bottom: 100, left: 0, compact: false };

test.each([
  ['a phone', FALAK, { ...bars, width: 390, height: 844 }, 'below'],
  ['an upright tablet', FALAK, { ...bars, width: 820, height: 1180 }, 'below'],
  [
    'a phone on its side',
    FALAK,
    { ...bars, width: 844, height: 390, top: 50, bottom: 60, compact: true },
    'right',
  ],
  ['a tablet on its side', FALAK_TABLET, { ...bars, width: 1280, height: 800 }, 'left'],
] as const)('on %s the dial is whole, and its words stand clear of it', (_, render, stage, side) => {
  const words = Math.min(196, maxWordsHeight(render, stage));
  const { fit, column } = falakLayout(render, stage, words, LABEL_SIZE);
  const dial = boxOnStage(render.dialBox, fit);
  expect(dial.left).toBeGreaterThanOrEqual(-0.5);
  expect(dial.left + dial.width).toBeLessThanOrEqual(stage.width + 0.5);
  expect(dial.top + dial.height).toBeLessThanOrEqual(stage.height - stage.bottom + 0.5);
  expect(fit.wordsTop + words).toBeLessThanOrEqual(stage.height - stage.bottom + 0.5);
  if (side === 'below') {
    expect(column).toBeNull();
    expect(fit.wordsTop).toBeGreaterThanOrEqual(dial.top + dial.height);
  }
  if (side === 'right') expect(column?.left).toBeGreaterThanOrEqual(dial.left + dial.width);
  if (side === 'left') expect((column?.left ?? 0) + (column?.width ?? 0)).toBeLessThanOrEqual(dial.left);
});

test('words leave the dial half of an upright stage, or its least height, and keep one of their own', () => {
  const on = (height: number) => maxWordsHeight(FALAK, { ...bars, width: 390, height });
  expect([on(844), on(430), on(390)]).toEqual([327, 110, 90]);
});
