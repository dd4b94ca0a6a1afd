import { expect, test } from 'vitest';
import { bundledText, EVERY_AYAH } from './bundled-text';
import { endSigns, isTextLine, type MushafPageTable, setLine, setPage, wordsOf } from './printed-page';
import { pagePortions } from './units';
import { bareAyah, cueTokens, cutEndMark } from './words';

const { pages, uneven } = require('../../data/built/mushaf-pages.json') as MushafPageTable;

test('every printed word is a word of the text, and lights when it is recited', () => {
  const text = bundledText('ar', 'ar-madinah');
  const places = new Map(pages.flatMap((page) => [...endSigns(page)]));
  for (const { surah, ayah } of EVERY_AYAH) {
    const words = bareAyah(cutEndMark(text.ayah('ar-madinah', surah, ayah)).body);
    const cues = cueTokens(text.ayah('ar', surah, ayah), words);
    const at = `${surah}:${ayah}`;
    expect([at, places.get(at)]).toEqual([at, cues.length + 1]);
    expect([at, cues.every((cue) => cue > 0)]).toEqual([at, !uneven.includes(at)]);
  }
  for (const [at, page] of pages.entries()) {
    const printed = new Set(
      page.lines
        .filter(isTextLine)
        .flatMap(wordsOf)
        .map(({ surah, ayah }) => `${surah}:${ayah}`),
    );
    const held = pagePortions(at + 1).flatMap(({ surah, from, to }) =>
      Array.from({ length: to - from + 1 }, (_, i) => `${surah}:${from + i}`),
    );
    expect([...printed]).toEqual(held);
  }
});

test.each([
  [342, 590, 3],
  [560, 690, 2],
  [720, 1090, 1],
])('in a box of %i by %i no line leaves the page, and full ones fill it', (width, height, ratio) => {
  for (const page of pages) {
    const setting = setPage(page, width, height, ratio);
    expect(setting.pitch * page.lines.length).toBeLessThanOrEqual(height + 0.01);
    for (const line of page.lines.filter(isTextLine)) {
      const { size, gap, total } = setLine(line, page, setting, width, ratio);
      expect(total).toBeLessThanOrEqual(width);
      if (gap > 0 || size < setting.size) expect(total).toBeGreaterThan(0.94 * width);
    }
  }
});

test('a damaged line loses words, not the page', () => {
  expect(wordsOf(['a|b|c', [1, 1, 3, 2], 2, '5e??'])).toEqual([
    { glyph: 'a', surah: 1, ayah: 1, place: 3, em: 1.94 },
    { glyph: 'b', surah: 1, ayah: 1, place: 4, em: 0 },
  ]);
  expect(setPage({ em: 0, lines: [], font: '' }, 0, 0, 2)).toEqual({ size: 0, pitch: 0, ragged: true });
});
