import { expect, test } from 'vitest';
import type { ContentRef } from './merge';
import { isNewContent, withChosen } from './new-content';

const voice: ContentRef = { of: 'pack', id: 'marouni' };
const text: ContentRef = { of: 'layer', id: 'fr' };
const builtIn: ContentRef = { of: 'pack', id: 'rovask' };
const held = { added: [voice, text], catalogHeld: true };

test('what a catalog adds is new until it is chosen', () => {
  expect([voice, text, builtIn].map((ref) => isNewContent(ref, held.added, ['pack:marouni']))).toEqual([
    false,
    true,
    false,
  ]);
  expect(isNewContent({ of: 'layer', id: 'marouni' }, held.added, [])).toBe(false);
});

test.each<[string, string[], ContentRef[], typeof held, string[]]>([
  ['a first choice is noted', [], [voice], held, ['pack:marouni']],
  ['what was withdrawn is let go', ['pack:old'], [text], held, ['layer:fr']],
  ['the app’s own content is never noted', [], [builtIn], held, []],
  [
    'without a catalog nothing is let go',
    ['pack:old'],
    [voice],
    { added: [], catalogHeld: false },
    ['pack:old'],
  ],
])('%s', (_, chosen, refs, list, after) => expect(withChosen(chosen, refs, list)).toEqual(after));

test('a second choice changes nothing', () => {
  const chosen = ['pack:marouni'];
  expect(withChosen(chosen, [voice, builtIn], held)).toBe(chosen);
});
