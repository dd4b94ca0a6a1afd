// @vitest-environment jsdom
import { act, cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { LiveRegion, LiveText, muteLiveRegions } from './LiveRegion';

afterEach(cleanup);

test('what comes is told, but never into an open microphone', () => {
  render(
    <LiveRegion alert>
      <LiveText>Following</LiveText>
    </LiveRegion>,
  );
  const live = () => ['alert', 'status'].map((role) => screen.getByRole(role).getAttribute('aria-live'));
  expect(live()).toEqual(['polite', 'polite']);
  act(() => muteLiveRegions(true));
  expect(live()).toEqual(['off', 'off']);
  act(() => muteLiveRegions(false));
  expect(live()).toEqual(['polite', 'polite']);
});
