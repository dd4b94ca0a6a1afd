// @vitest-environment jsdom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Stepper } from './Stepper';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

type Range = { min: number; max: number; step?: number };

function Owner({ start, sent, ...range }: Range & { start: number; sent: number[] }) {
  const [value, setValue] = useState(start);
  const change = (next: number) => {
    sent.push(next);
    setValue(next);
  };
  return <Stepper value={value} onChange={change} label="Pages" {...range} />;
}

function show(start: number, range: Range) {
  const sent: number[] = [];
  render(<Owner start={start} sent={sent} {...range} />);
  const button = (way: 'Increase' | 'Decrease') => screen.getByRole('button', { name: `${way} Pages` });
  const hold = (way: 'Increase' | 'Decrease', ms: number) => {
    fireEvent.keyDown(button(way), { key: 'Enter' });
    for (let spent = 0; spent < ms; spent += 10) act(() => vi.advanceTimersByTime(10));
    fireEvent.keyUp(button(way), { key: 'Enter' });
    fireEvent.click(button(way)); // as a browser does after the key
  };
  return { sent, button, hold };
}

test('a press is one step, without a tail, and the bounds switch their buttons off', () => {
  const { sent, button, hold } = show(0.8, { min: 0, max: 1, step: 0.1 });
  hold('Increase', 100);
  expect(sent).toEqual([0.9]);
  expect(screen.getByRole('status', { name: 'Pages: 0.9' })).toBeTruthy();
  hold('Increase', 100);
  expect(button('Increase').getAttribute('aria-disabled')).toBe('true');
  hold('Increase', 2000);
  expect(sent).toEqual([0.9, 1]);
});

test('a hold steps on by itself, and not once more when it is let go', () => {
  const { sent, hold } = show(1, { min: 1, max: 50 });
  hold('Increase', 1000);
  expect(sent).toEqual([2, 3, 4, 5, 6, 7]);
  hold('Decrease', 5000);
  expect(sent.slice(6)).toEqual([6, 5, 4, 3, 2, 1]);
});

test('over a long range a long hold goes in tens, and ends at the bound', () => {
  const { sent, hold } = show(1, { min: 1, max: 604 });
  hold('Increase', 3500);
  const [before = 0, last = 0] = sent.slice(-2);
  expect(last - before).toBe(10);
  hold('Increase', 9000);
  expect(sent.filter((page) => page === 604)).toHaveLength(1);
});

test('after a refusal it goes on from what it shows', () => {
  const sent: number[] = [];
  const refuse = (next: number) => sent.push(next) < 0;
  render(<Stepper value={5} min={0} max={9} onChange={refuse} label="Pages" />);
  const more = screen.getByRole('button', { name: 'Increase Pages' });
  fireEvent.click(more);
  fireEvent.click(more);
  expect(sent).toEqual([6, 6]);
});
