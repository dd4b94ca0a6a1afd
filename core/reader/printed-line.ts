import {
  type PageSetting,
  type PrintedPage,
  type PrintedWord,
  setLine,
  type TextLine,
  wordsOf,
} from '@/core/quran/printed-page';
import type { AyahRef } from '@/core/quran/units';

type PlacedWord = { place: number; left: number; width: number };

/** The words of one ayah on a line, and the size of the background behind them. In px from the left of the line. */
export type LineRun = AyahRef & { left: number; width: number; words: PlacedWord[] };

type LineView = { size: number; gap: number; total: number; glyphs: string[]; runs: LineRun[] };

/** How far the background reaches past the first and the last word of a line. */
const BED_OVER = 3;

/** Places the words of a printed line, from right to left. */
export function lineView(
  line: TextLine,
  page: PrintedPage,
  setting: PageSetting,
  width: number,
  ratio: number,
): LineView {
  const { size, gap, total } = setLine(line, page, setting, width, ratio);
  const words = wordsOf(line);
  const runs: (LineRun & { right: number })[] = [];
  let right = (width + total) / 2;
  for (const [at, word] of words.entries()) {
    const wide = word.em * size;
    const left = right - wide;
    const reach = (end: boolean) => (end ? BED_OVER : gap / 2);
    if (!runs.length || !sameAyah(runs[runs.length - 1], word))
      runs.push({
        surah: word.surah,
        ayah: word.ayah,
        left,
        width: 0,
        words: [],
        right: right + reach(at === 0),
      });
    const run = runs[runs.length - 1];
    run.words.push({ place: word.place, left, width: wide });
    run.left = left - reach(at === words.length - 1);
    run.width = run.right - run.left;
    right = left - gap;
  }
  return { size, gap, total, glyphs: words.map(({ glyph }) => glyph), runs };
}

const sameAyah = (run: AyahRef, word: PrintedWord) => run.surah === word.surah && run.ayah === word.ayah;
