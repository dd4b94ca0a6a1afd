// @vitest-environment jsdom
import { act, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { ClockContext, makeClock, useNow } from './clock';

const drawn: string[] = [];

function Part({ name, read }: { name: string; read: (now: Date) => number }) {
  const shown = useNow(read);
  drawn.push(name);
  return <i data-testid={name}>{shown}</i>;
}

test('only what shows another time is drawn anew', () => {
  const clock = makeClock(new Date(2027, 0, 1, 5, 59));
  render(
    <ClockContext value={clock}>
      <Part name="minute" read={(now) => now.getMinutes()} />
      <Part name="day" read={(now) => now.getDate()} />
    </ClockContext>,
  );
  drawn.length = 0;
  act(() => clock.set(new Date(2027, 0, 1, 6, 0)));
  expect(drawn).toEqual(['minute']);
  expect(screen.getByTestId('minute').textContent).toBe('0');
  act(() => clock.set(new Date(2027, 0, 2, 6, 0)));
  expect(drawn).toEqual(['minute', 'day']);
});
