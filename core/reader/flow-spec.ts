import type { TajweedGroup } from '@/core/quran/tajweed';
import type { VerseWord } from './verse-words';

// Describes an ayah to the phone's own text view.

/** A sign before or after the words; one with an `id` can be pressed. */
export type FlowSign = { text: string; color: number; family?: string; id?: number };

/**
 * An ayah as the phone's own text view takes it: one text, and flat lists of what is true of its parts. Each part is
 * given by its start and end in the text.
 */
export type FlowSpec = {
  text: string;
  /** In points, as are all lengths. */
  width: number;
  family: string;
  size: number;
  lineHeight: number;
  color: number;
  /** Start, end, colour. */
  colors: number[];
  /** Start, end, place in `families` or -1 for the text's own one, size in thousandths or 0 for the text's own one. */
  faces: number[];
  families: string[];
  /** Start, end, for each word. */
  words: number[];
  /** Start, end, id. */
  marks: number[];
};

type Flow = Pick<FlowSpec, 'width' | 'family' | 'size' | 'lineHeight' | 'color'> & {
  words: readonly VerseWord[];
  lead: readonly FlowSign[];
  tail: readonly FlowSign[];
  colorOf: (group: TajweedGroup) => number;
};

const LETTER = /[\u0621-\u064a\u066e-\u06d3\u06fa-\u06ff]/;
/** A glyph that stands for a whole word. */
const GLYPH = /^\u200f[\ue000-\uf8ff]/;

/**
 * Groups the words so that a line can break between any two groups: signs without letters stay with the word before
 * them.
 */
export function flowPieces(words: readonly string[]): number[][] {
  const pieces: number[][] = [];
  words.forEach((word, at) => {
    if (!word) return;
    const last = pieces.at(-1);
    if (last && !LETTER.test(word) && !GLYPH.test(word)) last.push(at);
    else pieces.push([at]);
  });
  return pieces;
}

export function flowSpec({ words, lead, tail, colorOf, ...base }: Flow): FlowSpec {
  const spec: FlowSpec = {
    ...base,
    text: '',
    colors: [],
    faces: [],
    families: [],
    words: words.flatMap(() => [0, 0]),
    marks: [],
  };
  const add = (text: string) => {
    const start = spec.text.length;
    spec.text += text;
    return [start, spec.text.length] as const;
  };
  const addSign = ({ text, color, family = base.family, id }: FlowSign) => {
    const place = add(text);
    spec.colors.push(...place, color);
    if (id !== undefined) spec.marks.push(...place, id);
    if (family === base.family) return;
    if (!spec.families.includes(family)) spec.families.push(family);
    spec.faces.push(...place, spec.families.indexOf(family), 0);
  };

  for (const sign of lead) {
    addSign(sign);
    add('\u00a0');
  }
  flowPieces(words.map(({ text }) => text)).forEach((piece, nth) => {
    piece.forEach((at, part) => {
      if (nth + part > 0) add(part ? '\u00a0' : ' ');
      const { text, runs = [{ text, group: null }] } = words[at];
      const start = spec.text.length;
      for (const run of runs) {
        const place = add(run.text);
        if (run.group) spec.colors.push(...place, colorOf(run.group));
      }
      spec.words.splice(2 * at, 2, start, spec.text.length);
    });
  });
  for (const sign of tail) {
    if (spec.text) add('\u00a0');
    addSign(sign);
  }
  return spec;
}
