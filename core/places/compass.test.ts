import { expect, test } from 'vitest';
import { angleBetween } from '@/core/prayer/geo';
import {
  compassAfter,
  compassLine,
  compassOnError,
  compassOnGrant,
  compassOnStart,
  STEP_MS,
  steadyHeading,
  WAIT_MS,
} from './compass';

test('what the app may do decides how the compass starts and fails', () => {
  expect([compassOnStart(true), compassOnStart(false)]).toEqual(['starting', 'permission']);
  expect([compassOnError(true), compassOnError(false)]).toEqual(['none', 'permission']);
  expect(compassOnGrant(true, 'permission')).toBe('starting');
  expect(compassOnGrant(false, 'permission')).toBe('permission');
  expect(compassOnGrant(true, 'live')).toBe('live');
});

test('only a compass that has never answered is waited for', () => {
  expect(compassAfter('starting', WAIT_MS - 1)).toBe('starting');
  expect(compassAfter('starting', WAIT_MS)).toBe('waiting');
  expect(compassAfter('none', WAIT_MS)).toBe('none');
  expect(compassLine('live')).toBeUndefined();
});

/** The headings shown while the hand moves as told, one for each step. */
function shownWhile(steps: number, handAt: (step: number) => number) {
  let shown = handAt(0);
  return Array.from({ length: steps }, (_, step) => (shown = steadyHeading(shown, handAt(step))));
}

test('a trembling compass is calmed', () => {
  const shown = shownWhile(100, (step) => (359.5 + (step % 2 ? 2 : -2)) % 360);
  const tremble = shown.slice(10).map((heading) => Math.abs(angleBetween(359.5, heading)));
  expect(Math.max(...tremble)).toBeLessThan(0.5);
});

test('the heading follows a turning phone, and stops exactly where it does', () => {
  const perSecond = 90;
  const stop = 1000 / STEP_MS;
  const handAt = (step: number) => 300 + (Math.min(step, stop) * perSecond * STEP_MS) / 1000;
  const shown = shownWhile(2 * stop, (step) => handAt(step) % 360);
  const behind = shown.map((heading, step) => Math.abs(angleBetween(heading, handAt(step))));
  expect(Math.max(...behind)).toBeLessThan(10);
  expect(behind[stop + 500 / STEP_MS]).toBeLessThan(1);
  expect(shown.at(-1)).toBe(30);
});
