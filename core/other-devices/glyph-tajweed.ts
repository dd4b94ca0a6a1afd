import { groupOf, type TajweedGroup } from '@/core/quran/tajweed';

// Tajweed colours for a script's own font: which words of an ayah are coloured whole, and which glyph by glyph. Offsets
// count the characters of the ayah's text in that script.

export type TajweedMarks = { whole: WholeMark[]; split: SplitMark[] };

type WholeMark = { start: number; end: number; group: TajweedGroup };

type SplitMark = {
  start: number;
  end: number;
  plainJoins: boolean;
  /** The word's glyphs in the font, in the order of drawing, and the colour of each. */
  glyphs: number[];
  groups: (TajweedGroup | null)[];
  /** Glyphs that are drawn in several colours. */
  parted?: { glyph: number; groups: (TajweedGroup | null)[] }[];
};

/** The layer that colours a script in its own font. The app carries none yet, so the coloured text takes its place. */
export const ownTajweedLayer = (script: string): string | null =>
  script === 'ar-madinah' || script === 'ar-indopak' ? `${script}-tajweed` : null;

/** Reads the marks of an ayah with the layer's list of `words`. Ignores marks that make no sense. */
export function tajweedMarks(marks: string, words: readonly string[]): TajweedMarks {
  const bar = marks.indexOf('|');
  if (bar < 0) return { whole: [], split: [] };
  return {
    whole: itemsOf(marks.slice(0, bar)).flatMap(([start, end, rule]) => {
      const group = groupOf(rule);
      return group ? [{ start: Number(start), end: Number(end), group }] : [];
    }),
    split: itemsOf(marks.slice(bar + 1)).flatMap(([start, end, index]) => {
      const word = words[Number(index)];
      return word ? [{ start: Number(start), end: Number(end), ...glyphsOf(word) }] : [];
    }),
  };
}

const itemsOf = (side: string) =>
  side
    .split(' ')
    .map((item) => item.split(','))
    .filter((fields) => fields.length === 3);

/** "0:12-,40ai" is a word of two glyphs: a plain one, and one in the colours of two rules. */
function glyphsOf(word: string): Omit<SplitMark, 'start' | 'end'> {
  const colon = word.indexOf(':');
  const glyphs = Array.from(
    word.slice(colon + 1).matchAll(/(?:^|,)(\d+)([a-z-]+)(?=,|$)/g),
    ([, id, rules]) => ({
      id: Number(id),
      groups: Array.from(rules, groupOf),
    }),
  );
  const parted = glyphs.flatMap(({ groups }, glyph) => (groups.length > 1 ? [{ glyph, groups }] : []));
  return {
    plainJoins: word.slice(0, colon) === '1',
    glyphs: glyphs.map(({ id }) => id),
    groups: glyphs.map(({ groups }) => groups[0]),
    ...(parted.length > 0 && { parted }),
  };
}
