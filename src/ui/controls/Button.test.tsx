// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { Button } from './Button';
import { SmallButton } from './SmallButton';

afterEach(cleanup);

test.each([Button, SmallButton])('while it works, a button keeps the focus and ignores presses', (Pill) => {
  const onPress = vi.fn();
  const { rerender } = render(<Pill label="Send" onPress={onPress} />);
  const button = screen.getByRole('button', { name: 'Send' });
  button.focus();
  fireEvent.click(button);
  expect(onPress).toHaveBeenCalledTimes(1);

  rerender(<Pill label="Send" onPress={onPress} busy />);
  fireEvent.click(button);
  fireEvent.keyDown(button, { key: 'Enter' });
  fireEvent.keyUp(button, { key: 'Enter' });
  expect(onPress).toHaveBeenCalledTimes(1);
  expect(document.activeElement).toBe(button);
  expect(button.matches(':disabled')).toBe(false); // the browser takes the focus from disabled buttons
});
