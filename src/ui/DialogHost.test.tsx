// @vitest-environment jsdom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { showDialog } from '@/src/platform/dialog';
import { DialogHost } from './DialogHost';

// jsdom has the element, but not its methods.
HTMLDialogElement.prototype.showModal = function () {
  this.open = true;
};
HTMLDialogElement.prototype.close = function () {
  this.open = false;
};

const question = (title: string) => ({
  title,
  buttons: [
    { answer: 'later', label: 'Not now', role: 'cancel' },
    { answer: 'allow', label: 'Allow' },
  ] as const,
});

test('questions are asked one after another, and leaving one answers nothing', async () => {
  const answers = Promise.all(['First', 'Second', 'Third'].map((title) => showDialog(question(title))));
  render(<DialogHost />);

  expect(screen.getByRole('dialog').getAttribute('aria-label')).toBe('First');
  fireEvent.click(screen.getByText('Allow'));
  expect(screen.getByRole('dialog').getAttribute('aria-label')).toBe('Second');
  fireEvent.keyDown(document, { key: 'Escape' });
  fireEvent.click(screen.getByText('Not now'));

  expect(await answers).toEqual(['allow', null, 'later']);
  expect(screen.queryByRole('dialog')).toBeNull();
});
