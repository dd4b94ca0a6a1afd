// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { Text } from 'react-native';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Tap } from './Tap';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

const touch = (target: Element, ...way: number[]) => {
  const at = (x: number) => ({ changedTouches: [{ identifier: 1, target, pageX: x, pageY: 0 }] });
  fireEvent.touchStart(target, at(0));
  for (const x of way) fireEvent.touchMove(target, at(x));
  vi.advanceTimersByTime(100);
  return fireEvent.touchEnd(target, at(way.at(-1) ?? 0));
};

test('one tap presses once, though touch and click both tell of it', () => {
  const onPress = vi.fn();
  render(<Tap onPress={onPress} aria-label="Play" />);
  const button = screen.getByRole('button', { name: 'Play' });

  const clickFollows = touch(button);
  expect(onPress).toHaveBeenCalledTimes(1);
  expect(clickFollows).toBe(false); // the click would hit what the press has opened
  fireEvent.click(button);
  expect(onPress).toHaveBeenCalledTimes(1);

  vi.advanceTimersByTime(450);
  fireEvent.click(button); // a mouse only sends the click
  expect(onPress).toHaveBeenCalledTimes(2);

  vi.advanceTimersByTime(450);
  touch(button, 12); // dragged
  touch(button, 60, 0); // and back
  expect(onPress).toHaveBeenCalledTimes(2);
});

test('a button on a card acts alone, and the card is pressed by its key', () => {
  const [card, action] = [vi.fn(), vi.fn()];
  render(
    <Tap onPress={card} role="group">
      <Tap onPress={action}>
        <Text>Listen</Text>
      </Tap>
    </Tap>,
  );
  touch(screen.getByText('Listen'));
  expect([card, action].map((press) => press.mock.calls.length)).toEqual([0, 1]);

  fireEvent.keyDown(screen.getByRole('group'), { key: 'Enter' });
  fireEvent.keyUp(screen.getByRole('group'), { key: 'Enter' });
  expect([card, action].map((press) => press.mock.calls.length)).toEqual([1, 1]);
});

test('a disabled button takes no touch', () => {
  const onPress = vi.fn();
  render(<Tap onPress={onPress} disabled />);
  touch(screen.getByRole('button'));
  expect(onPress).not.toHaveBeenCalled();
});
