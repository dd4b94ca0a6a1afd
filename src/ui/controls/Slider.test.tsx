// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { Slider } from './Slider';

afterEach(cleanup);

test('the keys move it along its grid and tell when they are done', () => {
  const [onChange, onChangeEnd] = [vi.fn(), vi.fn()];
  const slider = { value: 14, min: 14, max: 40, step: 0.5, label: 'Text size', onChange, onChangeEnd };
  const { rerender } = render(<Slider {...slider} />);
  const press = (key: string) =>
    fireEvent.keyDown(screen.getByRole('slider', { name: 'Text size' }), { key });
  press('ArrowLeft'); // already at its end
  expect([onChange, onChangeEnd].map((told) => told.mock.calls)).toEqual([[], []]);
  press('ArrowRight');
  press('End');
  expect(onChange.mock.calls).toEqual([[14.5], [40]]);
  expect(onChangeEnd.mock.calls).toEqual([[14.5], [40]]);
  rerender(<Slider {...slider} disabled />);
  press('ArrowRight');
  expect(onChange).toHaveBeenCalledTimes(2);
});
