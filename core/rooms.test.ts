import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join, normalize } from 'node:path';
import { expect, test } from 'vitest';

/** An area is a folder of `core/` or `src/`. */
const areaOf = (file: string) => file.split('/').slice(0, 2).join('/');

function imports(file: string): string[] {
  const named = readFileSync(file, 'utf8').matchAll(/(?:from|import) '(@\/|\.)([^']+)'/g);
  return [...named].map(([, root, path]) =>
    root === '@/' ? path : normalize(join(dirname(file), root + path)),
  );
}

/** Which areas each area leans on. */
function leanings(): Map<string, Set<string>> {
  const areas = new Map<string, Set<string>>();
  for (const root of ['core', 'src']) {
    for (const name of readdirSync(root, { recursive: true, encoding: 'utf8' })) {
      const file = `${root}/${name}`;
      if (!/\.tsx?$/.test(file) || /\.test\.|test-setup/.test(file)) continue;
      const area = areaOf(file);
      const others = areas.get(area) ?? new Set();
      for (const other of imports(file).map(areaOf)) if (other !== area) others.add(other);
      areas.set(area, others);
    }
  }
  return areas;
}

test('the phone leans on nothing that is for other devices', () => {
  const callers = [...leanings()].filter(
    ([area, others]) =>
      !area.endsWith('/other-devices') && [...others].some((other) => other.endsWith('/other-devices')),
  );
  expect(callers.map(([area]) => area)).toEqual([]);
});

test('no area leans on one that leans on it, not even by a detour', () => {
  const areas = leanings();
  // An area without leanings left is settled; in a circle none ever is.
  for (let settled = true; settled; ) {
    settled = false;
    for (const [area, others] of areas) {
      for (const other of others) if (!areas.has(other)) others.delete(other);
      if (others.size === 0) settled = areas.delete(area);
    }
  }
  expect(Object.fromEntries([...areas].map(([area, others]) => [area, [...others]]))).toEqual({});
});
