// @vitest-environment jsdom
import { act, cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { hush, Told, ToldBox } from './Told';

afterEach(cleanup);

test('what comes is told, but never into an open microphone', () => {
  render(
    <ToldBox alert>
      <Told>Following</Told>
    </ToldBox>,
  );
  const live = () => ['alert', 'status'].map((role) => screen.getByRole(role).getAttribute('aria-live'));
  expect(live()).toEqual(['polite', 'polite']);
  act(() => hush(true));
  expect(live()).toEqual(['off', 'off']);
  act(() => hush(false));
  expect(live()).toEqual(['polite', 'polite']);
});
