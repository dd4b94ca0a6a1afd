import { readdirSync } from 'node:fs';
import { expect, test } from 'vitest';

test('twins have the same kind of file, or the browser build would take x.ts before x.web.tsx', () => {
  const files = readdirSync(import.meta.dirname);
  const twins = files.filter((name) => name.includes('.web.'));
  expect(twins).not.toEqual([]);
  expect(twins.filter((name) => !files.includes(name.replace('.web', '')))).toEqual([]);
});
