import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';

test('each address of app/ has its route in areas.tsx, which gives it a title', () => {
  const files = readdirSync('app', { recursive: true, encoding: 'utf8' });
  const addresses = files.filter((file) => /^(?!_layout|\(tabs\)).*\.tsx$/.test(file));
  const routes = readFileSync('src/shell/areas.tsx', 'utf8').matchAll(/\broute: '(?!\(tabs\))([^']+)'/g);
  expect([...routes].map(([, route]) => `${route}.tsx`).sort()).toEqual(addresses.sort());
});
