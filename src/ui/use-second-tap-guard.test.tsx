// @vitest-environment jsdom
import { cleanup, createEvent, fireEvent, render, screen } from '@testing-library/react';
import { Pressable, View } from 'react-native';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Tap } from './Tap';
import { touchWatcher, useSecondTapGuard } from './use-second-tap-guard';

const told: string[] = [];

function Guarded({ page }: { page: string }) {
  return (
    <View {...touchWatcher}>
      <View {...useSecondTapGuard([page], true)}>
        <Pressable testID="ayah" onPress={() => told.push('pressed')} onLongPress={() => told.push('held')} />
        <Tap testID="card" onPress={() => told.push('tapped')} />
      </View>
    </View>
  );
}

beforeEach(() => {
  vi.useFakeTimers();
  told.length = 0;
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * Touches a button for a moment. The browser then adds a click, unless the touch's end was cancelled. A busy app hears
 * of the touch `late` ms after it was made.
 */
function touch(name: string, ms = 60, { x = 20, late = 0 } = {}) {
  const button = screen.getByTestId(name);
  const point = { identifier: 0, target: button, pageX: x, pageY: 20, clientX: x, clientY: 20 };
  const start = createEvent.touchStart(button, { touches: [point], changedTouches: [point] });
  Object.defineProperty(start, 'timeStamp', { value: Date.now() - late });
  fireEvent(button, start);
  vi.advanceTimersByTime(ms);
  const end = createEvent.touchEnd(button, { touches: [], changedTouches: [point] });
  if (fireEvent(button, end)) fireEvent.click(button);
  vi.advanceTimersByTime(60);
}

test('taps are ignored for a moment after a change, and don’t become long presses', () => {
  const { rerender } = render(<Guarded page="1" />);
  touch('ayah');
  touch('card');
  expect(told.splice(0)).toEqual(['pressed', 'tapped']);
  rerender(<Guarded page="2" />);
  touch('ayah');
  touch('card');
  touch('ayah', 600);
  vi.advanceTimersByTime(2000);
  expect(told).toEqual([]);
  touch('ayah');
  touch('card');
  expect(told).toEqual(['pressed', 'tapped']);
});

test('a quick tap elsewhere is meant, also twice', () => {
  const { rerender } = render(<Guarded page="1" />);
  touch('ayah');
  rerender(<Guarded page="2" />);
  touch('ayah', 60, { x: 200 });
  touch('ayah', 60, { x: 200 });
  expect(told).toEqual(['pressed', 'pressed', 'pressed']);
});

test('the second tap is ignored also if the busy app hears of it late', () => {
  const { rerender } = render(<Guarded page="1" />);
  touch('ayah');
  rerender(<Guarded page="2" />);
  vi.advanceTimersByTime(1000);
  touch('ayah', 60, { late: 900 });
  touch('ayah');
  expect(told).toEqual(['pressed', 'pressed']);
});
