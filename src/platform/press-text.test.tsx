// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { PressText } from './press-text';

const told: string[] = [];

beforeEach(() => {
  vi.useFakeTimers();
  told.length = 0;
  render(
    <PressText onPress={() => told.push('pressed')} onLongPress={() => told.push('held')}>
      ٱلرَّحْمَٰنِ
    </PressText>,
  );
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/** Touches the word for `ms`. A browser then adds a click, unless the page has scrolled. */
function touch(ms: number, movedBy = 0) {
  const word = screen.getByText('ٱلرَّحْمَٰنِ');
  fireEvent.pointerDown(word, { clientX: 20, clientY: 20 });
  fireEvent.pointerMove(word, { clientX: 20, clientY: 20 + movedBy });
  vi.advanceTimersByTime(ms);
  fireEvent.pointerUp(word);
  if (movedBy <= 10) fireEvent.click(word);
}

test.each([
  ['a tap presses', 200, 0, ['pressed']],
  ['a hold does not press as well', 700, 3, ['held']],
  ['a drag that scrolls holds nothing', 700, 40, []],
])('%s', (_, ms, movedBy, expected) => {
  touch(ms, movedBy);
  expect(told).toEqual(expected);
});
