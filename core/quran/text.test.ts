import { expect, test } from 'vitest';
import { QuranText, type TextLayerFile } from './text';

const layer = (id: string, surahs = 114): TextLayerFile => ({
  id,
  sha256: '',
  surahs: Array.from({ length: surahs }, (_, i) => [`${id} ${i + 1}:1`]),
});

/** A loader that answers when the test says so. */
function slowText() {
  const asked: { id: string; answer: (layer: TextLayerFile | null) => void }[] = [];
  const text = new QuranText((id, answer) => void asked.push({ id, answer }));
  return { text, asked };
}

test('a layer that comes with the app can be read in the same call', () => {
  const text = new QuranText((id, answer) => answer(layer(id)));
  const answers: boolean[] = [];
  text.ensure([], (all) => answers.push(all));
  text.ensure(['ar', 'ar'], (all) => answers.push(all));
  text.ensure(['ar'], (all) => answers.push(all));
  expect(answers).toEqual([true, true, true]);
  expect(text.ayah('ar', 114, 1)).toBe('ar 114:1');
  expect([
    text.ayah('ar', 1, 8),
    text.ayah('ar', 115, 1),
    text.ayah('ar', 0, 1),
    text.ayah('en', 1, 1),
  ]).toEqual(['', '', '', '']);
  expect([text.surah('ar', 0), text.table('ar'), text.glyphParts('ar')]).toEqual([[], [], {}]);
});

test('a layer that is requested twice is loaded once, and both callers are told', () => {
  const { text, asked } = slowText();
  const told: string[] = [];
  text.subscribe(() => told.push('drawn anew'));
  text.ensure(['ur'], (all) => told.push(`first ${all}`));
  text.ensure(['ur', 'constructor'], (all) => told.push(`second ${all}`));
  expect(asked.map(({ id }) => id)).toEqual(['ur', 'constructor']);
  asked[0].answer(layer('ur'));
  expect(told).toEqual(['first true', 'drawn anew']);
  asked[1].answer(null);
  expect(told).toEqual(['first true', 'drawn anew', 'second false']);
  expect([text.has('ur'), text.has('constructor')]).toEqual([true, false]);
});

test('a wrong document is refused, asked for again, and never takes the place of a right one', () => {
  const { text, asked } = slowText();
  const answers: boolean[] = [];
  for (const wrong of [null, layer('ar'), layer('en', 113), layer('en'), null]) {
    text.load('en', (loaded) => answers.push(loaded));
    asked.at(-1)?.answer(wrong);
  }
  expect(answers).toEqual([false, false, false, true, true]);
  expect(text.ayah('en', 1, 1)).toBe('en 1:1');
});
