import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import type { Font } from 'harfbuzzjs';

/** Android's own fonts, for texts without one, and for letters that a text's font lacks. */
const SYSTEM = [
  'roboto/400Regular/Roboto_400Regular',
  'noto-naskh-arabic/400Regular/NotoNaskhArabic_400Regular',
];
/** They are drawn in the font of the letter before. */
const FOLLOWS = /^[\s\p{M}\p{Cf}]$/u;

let shaper: typeof import('harfbuzzjs');
let system: FontFile[] = [];
const loaded = new Map<string, FontFile>();

/** Call it once before texts are measured. */
export async function loadShaper() {
  if (shaper) return;
  shaper = await import('harfbuzzjs');
  system = SYSTEM.map((name) => new FontFile(`node_modules/@expo-google-fonts/${name}.ttf`));
}

/** Loads a font under the name that the app gives it. */
export function loadFont(family: string, address: string) {
  const path = fileURLToPath(address);
  if (loaded.get(family)?.path !== path) loaded.set(family, new FontFile(path));
}

export const fontOf = (family: unknown) => loaded.get(String(family)) ?? system[0];

/** Splits a text where another font has the letters. */
export function byFont(words: string, family: unknown): { part: string; font: FontFile }[] {
  const own = fontOf(family);
  const parts = [{ part: '', font: own }];
  for (const letter of words) {
    const last = parts[parts.length - 1];
    const font = FOLLOWS.test(letter)
      ? last.font
      : ([own, ...system].find((each) => each.has(letter)) ?? own);
    if (font === last.font) last.part += letter;
    else parts.push({ part: letter, font });
  }
  return parts;
}

/** How wide its characters are, and how far its letters reach above and below the baseline. */
type Word = { widths: number[]; above: number; below: number };

/** A font. All lengths are shares of the letters' size. */
class FontFile {
  private readonly font: Font;
  private readonly letters: Set<number>;
  private readonly unit: number;
  private readonly words = new Map<string, Word>();
  /** How far its lines reach above and below the baseline, and how far its highest and its lowest letter do. */
  readonly reach: { ascent: number; descent: number; top: number; bottom: number };

  constructor(readonly path: string) {
    const face = new shaper.Face(new shaper.Blob(readFileSync(path)));
    this.font = new shaper.Font(face);
    this.letters = new Set(face.collectUnicodes());
    this.unit = 1 / face.upem;
    const { ascender, descender } = this.font.hExtents();
    const { buffer, byteOffset } = face.referenceTable('head') as Uint8Array;
    const head = new DataView(buffer, byteOffset);
    const [highest, lowest] = [head.getInt16(42), head.getInt16(38)]; // yMax, yMin
    this.reach = {
      ascent: ascender * this.unit,
      descent: -descender * this.unit,
      top: highest * this.unit,
      bottom: -lowest * this.unit,
    };
  }

  has = (letter: string) => this.letters.has(letter.codePointAt(0) as number);

  /** Measures a word. The first of characters that are joined has the width of all. "-" turns a feature off. */
  measure(word: string, features: readonly string[]): Word {
    const key = `${features} ${word}`;
    const measured = this.words.get(key) ?? this.shape(word, features);
    this.words.set(key, measured);
    return measured;
  }

  private shape(word: string, features: readonly string[]): Word {
    const buffer = new shaper.Buffer();
    buffer.addText(word);
    buffer.guessSegmentProperties();
    const given = features.map(
      (name) => new shaper.Feature(name.replace('-', ''), name.startsWith('-') ? 0 : 1),
    );
    shaper.shape(this.font, buffer, given);
    const widths = new Array<number>(word.length).fill(0);
    let [above, below] = [0, 0];
    for (const { codepoint, cluster, xAdvance = 0, yOffset = 0 } of buffer.getGlyphInfosAndPositions()) {
      widths[cluster] += xAdvance * this.unit;
      const { yBearing = 0, height = 0 } = this.font.glyphExtents(codepoint) ?? {};
      above = Math.max(above, (yOffset + yBearing) * this.unit);
      below = Math.max(below, -(yOffset + yBearing + height) * this.unit);
    }
    return { widths, above, below };
  }
}
