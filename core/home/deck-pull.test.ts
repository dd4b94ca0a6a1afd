import { describe, expect, test } from 'vitest';
import {
  type PullFacts,
  sheetAt,
  sheetBetween,
  sheetDrag,
  sheetGlideMs,
  sheetPullOwner,
  sheetRelease,
} from './deck-pull';

test.each([
  [700, 14, 'closed', true],
  [700, 15, 'between', true],
  [700, 685, 'between', true],
  [700, 686, 'open', true],
  [700, 699.5, 'open', false],
  [20, 0.5, 'closed', false],
  [20, 0.6, 'between', true],
  [1, 0.6, 'open', false], // the least way a home without a size gives it
])('on a way of %i px, at %d px the deck is %s', (range, lift, at, between) => {
  expect(sheetAt(lift, range)).toBe(at);
  expect(sheetBetween(lift, range)).toBe(between);
});

describe('a vertical drag', () => {
  const [up, down] = [-12, 12];
  const closed: PullFacts = { lift: 0, range: 700, onBody: false, bodyOffset: 0, world: null };
  const open: PullFacts = { ...closed, lift: 700, onBody: true };
  test.each<[string, number, PullFacts, 'sheet' | 'other']>([
    ['up raises the deck', up, closed, 'sheet'],
    ['down on a closed deck is the stage’s', down, closed, 'other'],
    ['up scrolls a world first', up, { ...closed, world: { offset: 298, max: 300 } }, 'other'],
    ['up over a world at its end raises', up, { ...closed, world: { offset: 300, max: 300.5 } }, 'sheet'],
    ['down closes an open deck', down, { ...open, bodyOffset: 1 }, 'sheet'],
    ['up on an open deck scrolls its body', up, open, 'other'],
    ['down scrolls the body back first', down, { ...open, bodyOffset: 2 }, 'other'],
    ['down on the bar above the body closes', down, { ...open, onBody: false, bodyOffset: 500 }, 'sheet'],
    ['up takes a deck on its way', up, { ...open, lift: 350 }, 'sheet'],
    ['down takes a deck on its way', down, { ...open, lift: 350, bodyOffset: 90 }, 'sheet'],
  ])('%s', (_, dy, facts, owner) => {
    expect(sheetPullOwner(dy, facts)).toBe(owner);
  });
});

test('the deck follows the finger and stops at its ends', () => {
  expect([-500, 100, 400].map((dy) => sheetDrag(300, dy, 700))).toEqual([700, 200, 0]);
});

test.each([
  [595, 'open', 0, 700],
  [594, 'open', 0, 0],
  [350, 'closed', 0, 0],
  [351, 'closed', 0, 700],
  [699, 'open', 0.26, 0],
  [20, 'closed', -0.26, 700],
  [699, 'open', 0.25, 700], // not yet a flick
] as const)('let go at %i of 700 from %s, at %d px/ms, it rests at %i', (lift, from, vy, rest) => {
  expect(sheetRelease(lift, 700, from, vy)).toBe(rest);
});

test.each([
  [0, 700, 0, 380],
  [0, 59.5, 0, 215.3],
  [0.4, 0, 0, 0],
  [500, 700, -1, 251.4], // slower than the glide itself
  [500, 700, -3, 200],
  [0, 700, -20, 140],
  [500, 700, 3, 251.4], // thrown the other way
  [700, 0, 5, 380],
  [700, 0, 10, 210],
])('from %d to %d px, thrown at %d px/ms, it glides %d ms', (lift, to, vy, ms) => {
  expect(sheetGlideMs(lift, to, vy, 700)).toBeCloseTo(ms, 1);
});
