// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { Chips } from './Chips';

afterEach(cleanup);

const options = [
  { value: 'mon', label: 'Monday' },
  { value: 'thu', label: 'Thursday', note: 'sunnah' },
  { value: 'fri', label: 'Friday' },
];

test('one choice: the chosen chip stays', () => {
  const onChange = vi.fn();
  render(<Chips options={options} value="mon" onChange={onChange} label="Day" />);
  fireEvent.click(screen.getByRole('radio', { name: 'Monday', checked: true }));
  expect(onChange).not.toHaveBeenCalled();
  fireEvent.click(screen.getByRole('radio', { name: 'Thursday, sunnah', checked: false }));
  expect(onChange).toHaveBeenCalledExactlyOnceWith('thu');
});

test('several choices: in the order of the options, and never fewer than the least', () => {
  const onChange = vi.fn();
  const chips = (value: string[]) => (
    <Chips multi min={1} options={options} value={value} onChange={onChange} label="Days" />
  );
  const { rerender } = render(chips(['fri']));
  fireEvent.click(screen.getByRole('checkbox', { name: 'Friday' }));
  expect(onChange).not.toHaveBeenCalled();
  fireEvent.click(screen.getByRole('checkbox', { name: 'Monday' }));
  expect(onChange).toHaveBeenLastCalledWith(['mon', 'fri']);
  rerender(chips(['unknown', 'fri', 'mon']));
  fireEvent.click(screen.getByRole('checkbox', { name: 'Friday' }));
  expect(onChange).toHaveBeenLastCalledWith(['mon']);
});
