import { expect, test } from 'vitest';
import { defaultSettings } from '@/core/document/document';
import { withScriptAnswer } from '@/core/document/updaters';
import { scriptsToAsk } from './script-choice';

test('new users are asked for a script if there is more than one', () => {
  const both = [{ id: 'ar-indopak' }, { id: 'ar-madinah' }];
  const asked = (settings = defaultSettings(), listed = both) =>
    scriptsToAsk(settings, listed).map(({ id }) => id);
  expect(asked()).toEqual(['ar-madinah', 'ar-indopak']);
  expect(asked(defaultSettings(), [both[1]])).toEqual([]);
  expect(asked(withScriptAnswer(defaultSettings(), 'ar-madinah'))).toEqual([]);
});
