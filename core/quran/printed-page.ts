// The pages as the Madinah mushaf prints them: the words on each line, and their widths. Each page has a font of its
// own, in which every word is one glyph. The reader places the words by these widths alone and measures no text.

export type MushafPageTable = {
  v: 2;
  /** The ayahs ("2:181") whose words have other numbers in recitations. None of their words is highlighted. */
  uneven: readonly string[];
  pages: readonly PrintedPage[];
};

export type PrintedPage = {
  /** The width of an ordinary line, in em. */
  em: number;
  lines: readonly PrintedLine[];
  /** The SHA-256 of the page's font, as hex. Another font could draw any other words for these glyphs. */
  font: string;
};

/** An empty line, the band of a surah, a basmala, or words. */
type PrintedLine = null | readonly ['s', surah: number] | readonly ['b'] | TextLine;

export type TextLine = readonly [
  /** The words' glyphs from right to left, parted by "|". */
  glyphs: string,
  /** Four numbers for each ayah on the line: surah, ayah, the place of its first word here, and how many. */
  groups: readonly number[],
  /** In em, as all widths. */
  width: number,
  /** Two base-36 digits a word: hundredths of an em. */
  widths: string,
];

/** `place` counts the words of an ayah from 1 in the Madinah text; the place after the last one is its end sign. */
export type PrintedWord = { glyph: string; surah: number; ayah: number; place: number; em: number };

/** How a page fits into a box: the size of its font, the height of a line, and whether its lines are centred. */
export type PageSetting = { size: number; pitch: number; ragged: boolean };

export const isTextLine = (line: PrintedLine): line is TextLine => line?.length === 4;

export function wordsOf([glyphs, groups, , widths]: TextLine): PrintedWord[] {
  const places: Omit<PrintedWord, 'glyph' | 'em'>[] = [];
  for (let i = 0; i + 3 < groups.length; i += 4) {
    const [surah, ayah, first, count] = groups.slice(i, i + 4);
    for (let place = first; place < first + count; place++) places.push({ surah, ayah, place });
  }
  const texts = glyphs.split('|').slice(0, places.length);
  return texts.map((glyph, at) => {
    const em = parseInt(widths.slice(2 * at, 2 * at + 2), 36) / 100;
    return { glyph, ...places[at], em: em || 0 };
  });
}

/** The place of the end sign of each ayah on the page, by "surah:ayah". */
export function endSigns({ lines }: PrintedPage): Map<string, number> {
  const ends = new Map<string, number>();
  for (const { surah, ayah, place } of lines.filter(isTextLine).flatMap(wordsOf))
    ends.set(`${surah}:${ayah}`, place);
  return ends;
}

/** A page with no more lines than this is one of the two opening pages. Its lines are centred. */
const FRAMED_LINES = 8;

export function setPage(
  { em, lines }: PrintedPage,
  width: number,
  height: number,
  ratio: number,
): PageSetting {
  const count = Math.max(lines.length, 1);
  const ragged = count <= FRAMED_LINES;
  const widest = Math.max(0, ...lines.filter(isTextLine).map((line) => line[2]));
  const byHeight = height / (count * 1.62);
  const fitting = ragged
    ? Math.min(width / Math.max(1, widest * 1.01), byHeight, width * 0.085)
    : Math.min(width / Math.max(1, em * 1.035, widest * 0.87), byHeight);
  const size = Math.floor(fitting * ratio) / ratio;
  return { size, pitch: Math.min(height / count, size * 2.25), ragged };
}

/** The size of a line's font, the gap between its words, and the width that it takes. */
export function setLine(
  line: TextLine,
  page: PrintedPage,
  setting: PageSetting,
  width: number,
  ratio: number,
) {
  const [glyphs, , em] = line;
  const natural = em * setting.size;
  const room = width - 2;
  if (natural > room) {
    const size = Math.floor(((setting.size * room) / natural) * ratio) / ratio;
    return { size, gap: 0, total: em * size };
  }
  const gaps = glyphs.split('|').length - 1;
  const justified = !setting.ragged && em >= 0.84 * page.em && gaps > 0;
  const gap = justified ? Math.max(0, Math.floor(((room - natural) / gaps) * ratio) - 1) / ratio : 0;
  return { size: setting.size, gap, total: natural + gap * gaps };
}
