import { expect, test } from 'vitest';
import { fold, foldAll } from './fold';

test.each([[['São Paulo', ' Al - Hūdā ', 'مسجد', '']], [['two\nlines', 'Évry']]])(
  'many texts fold as each of them does: %j',
  (texts) => {
    expect(foldAll(texts).map((text) => text.trim().replace(/ +/g, ' '))).toEqual(texts.map(fold));
  },
);
