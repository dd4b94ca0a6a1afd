// @vitest-environment jsdom
import { act, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { useReducedMotion } from './display';

const phone = vi.hoisted(() => {
  const media = Object.assign(new EventTarget(), { matches: false });
  window.matchMedia = () => media as never;
  return media;
});

const Part = ({ name }: { name: string }) => (
  <i data-testid={name}>{useReducedMotion() ? 'calm' : 'lively'}</i>
);

test('after one part of a screen has gone, the others still follow the phone’s choice of motion', () => {
  const parts = (names: string[]) => names.map((name) => <Part key={name} name={name} />);
  const { rerender } = render(parts(['first', 'second', 'third']));
  rerender(parts(['first', 'third']));
  act(() => void phone.dispatchEvent(Object.assign(new Event('change'), { matches: true })));
  expect(['first', 'third'].map((name) => screen.getByTestId(name).textContent)).toEqual(['calm', 'calm']);
});
