import { expect, test } from 'vitest';
import { COLUMN_GAP, timesColumns } from './times-columns';

const row = { room: 264, hour12: true, times: 2, scale: 1, tablet: false } as const;

test.each([
  ['a narrow phone', row, 17],
  ['its larger texts', { ...row, scale: 1.15 * 1.15 }, 15],
  ['a clock of 24 hours', { ...row, hour12: false }, 19],
  ['no masjid', { ...row, times: 1 }, 19],
  ['a tablet', { ...row, room: 520, tablet: true }, 21],
] as const)('with %s each prayer keeps one line', (_, given, size) => {
  const columns = timesColumns(given);
  expect(columns.size).toBe(size);
  const name = 3.55 * columns.size * given.scale;
  expect(columns.glyph + name + given.times * (columns.width + COLUMN_GAP)).toBeLessThanOrEqual(given.room);
});
