import { expect, test } from 'vitest';
import { defaultPersonRecords } from '@/core/document/records';
import { movePhoneTo } from '@/core/test-setup';
import { createI18n } from '@/core/text/i18n';
import { at, contextAt, inChicago } from './sample';
import { seasonWorldView } from './season-world';

movePhoneTo('America/Chicago');

test.each([
  ['2026-07-03', 12, 'Jumu’ah Mubarak', false, ['Dhuhr']],
  ['2026-03-03', 12, 'Day 14 of Ramadan', true, expect.any(Array)],
  ['2026-05-26', 12, 'Day of Arafah', false, expect.any(Array)],
])('the stage on %s at %i says: %s', (date, hour, title, fasts, rows) => {
  const view = seasonWorldView(
    contextAt(at(date, hour)),
    inChicago(),
    createI18n('en-US'),
    defaultPersonRecords(),
  );
  expect(view).toMatchObject({ title: expect.stringContaining(title) });
  expect(view?.hero !== null).toBe(fasts);
  expect(view?.rows.map(({ label }) => label)).toEqual(rows);
});

test('out of season it is null', () => {
  const noon = contextAt(at('2026-07-07', 12));
  expect(seasonWorldView(noon, inChicago(), createI18n('en-US'), defaultPersonRecords())).toBeNull();
});
