/*
 * Checks the continue card and the adding, removing and colouring of readings. `begun` has a
 * resume place but no stored readings, so the first reading has to be derived from it and is
 * stored once a second one is added. Several checks use `toBe`, since a refused change must return
 * the same settings object.
 */
import { expect, test } from 'vitest';
import { defaultSettings, withQuran } from '@/core/document/document';
import { withFirstReading } from '@/core/document/updaters';
import { createI18n } from '@/core/text/i18n';
import {
  addReading,
  continueCardView,
  freeReadingColor,
  type ReadingRequest,
  readingRows,
  removeReading,
  tabReading,
} from './readings';

const i18n = createI18n();
const blank = defaultSettings();
const begun = withQuran(blank, { resume: { surah: 2, ayah: 255 } });
const request = (id: string, more: Partial<ReadingRequest> = {}): ReadingRequest => ({
  id,
  name: 'Khatmah',
  color: 'aqua',
  from: 'start',
  ...more,
});

test('the card before and after the first reading', () => {
  expect(continueCardView(blank, i18n)).toMatchObject({
    started: false,
    kicker: 'Begin reading',
    go: 'Begin',
    name: 'Al-Faatiha',
    pageLine: 'Page 1 of 604 · Juz 1',
    percentLine: '0% through the mushaf',
    readings: [{ name: 'My reading', color: 'gold', active: true, plan: false }],
  });
  const card = continueCardView(begun, i18n);
  expect(card).toMatchObject({
    started: true,
    detail: 'The Cow · Ayah 255 of 286',
    go: 'Continue',
    full: false,
  });
  // Page 42 of 604 is 6.95%, shown as 7%.
  expect(card.label).toBe(
    'Continue reading. Al-Baqara. The Cow · Ayah 255 of 286. Page 42 of 604 · Juz 3. 7% through the mushaf',
  );
  expect(card.arabic).not.toContain(' ');
});

test('a new reading keeps the old one at its place', () => {
  // The name is trimmed before it is cut, so the leading space doesn't use up one of the 24
  // characters.
  const two = addReading(begun, request('r2', { name: ` ${'n'.repeat(30)}` }), i18n);
  expect(two.quran.readings).toMatchObject([
    { id: 'r1', name: 'My reading', surah: 2, ayah: 255 },
    { id: 'r2', name: 'n'.repeat(24), surah: 1, ayah: 1 },
  ]);
  // The new reading becomes active at once, and `resume` moves to its start.
  expect(two.quran).toMatchObject({ reading: 'r2', resume: { surah: 1, ayah: 1 } });
  // `resume` is moved to 1:5 while r2 is active. Adding r3 from here must copy that place and also
  // write it back to r2, whose stored ayah was still 1. The blank names fall back to numbered
  // ones.
  const four = ['r3', 'r4'].reduce(
    (settings, id) => addReading(settings, request(id, { name: ' ', from: 'here' }), i18n),
    withQuran(two, { resume: { surah: 1, ayah: 5 } }),
  );
  expect(four.quran.readings.map(({ name, ayah }) => [name, ayah])).toEqual([
    ['My reading', 255],
    ['n'.repeat(24), 5],
    ['Reading 3', 5],
    ['Reading 4', 5],
  ]);
  // Four readings are the limit, so a fifth is refused.
  expect(addReading(four, request('r5'), i18n)).toBe(four);
  // There is still room here, but the id is taken.
  expect(addReading(two, request('r1'), i18n)).toBe(two);
  expect(readingRows(two, i18n).map(({ active, detail }) => [active, detail])).toEqual([
    [false, 'Al-Baqara 255 · page 42 · 7%'],
    [true, 'Al-Faatiha 1 · page 1 · 0%'],
  ]);
});

test("removing the active reading activates the first one, and the last one can't be removed", () => {
  const two = addReading(begun, request('r2'), i18n);
  const one = removeReading(two, 'r2');
  expect(tabReading(one, i18n)).toMatchObject({ id: 'r1', surah: 2, ayah: 255 });
  // `resume` has to follow the newly active reading; otherwise r1 would show the place of the
  // removed one.
  expect(one.quran.resume).toEqual({ surah: 2, ayah: 255 });
  // r1 is the last reading and r9 doesn't exist; both leave the settings as they are.
  for (const id of ['r1', 'r9']) expect(removeReading(one, id)).toBe(one);
  expect(withFirstReading(one, i18n)).toBe(one);
});

test('each reading gets its own colour', () => {
  expect(freeReadingColor([{ color: 'gold' }, { color: 'green' }])).toBe('aqua');
  expect(freeReadingColor([{ color: 'gold' }, { color: 'aqua' }])).toBe('green');
  // With all four colours taken, the result repeats aqua.
  expect(freeReadingColor((['gold', 'aqua', 'green', 'rose'] as const).map((color) => ({ color })))).toBe(
    'aqua',
  );
});
