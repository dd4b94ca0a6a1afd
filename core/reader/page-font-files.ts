// The fonts in which the mushaf's pages are printed: one for each page, with the colours of all inks inside.

/** Raise this when the fonts or the table of their lines change: the two belong together. */
export const PAGE_FONTS_VERSION = 1;
export const PAGE_FONT_COUNT = 604;
export const PAGE_FONTS_BYTES = 32_398_760;

export type PageInk = 'tajweed' | 'plain';

/** The place of an ink's colours in a font. The signs are gold in both. */
export const PALETTE: Record<PageInk, number> = { tajweed: 1, plain: 3 };

/** The path on the pack server. */
export const pageFontPath = (page: number) => `/fonts/qcf4/${PAGE_FONTS_VERSION}/p${page}.ttf`;

export const pageFontFamily = (page: number, ink: PageInk) => `qcf4-${PAGE_FONTS_VERSION}-p${page}-${ink}`;

/**
 * Returns a copy of the font with the colours of this palette in the first place, since systems only use the first one.
 * Null if it isn't a colour font or has no such palette.
 */
export function withFirstSet(font: Uint8Array, palette: number): Uint8Array<ArrayBuffer> | null {
  const view = new DataView(font.buffer, font.byteOffset, font.byteLength);
  const palettes = palettesAt(view);
  if (palettes === null || palettes + 12 > view.byteLength) return null;
  const count = view.getUint16(palettes + 4);
  const first = palettes + 12;
  if (palette < 0 || palette >= count || first + 2 * count > view.byteLength) return null;
  const copy = new Uint8Array(font);
  const copied = new DataView(copy.buffer);
  copied.setUint16(first, view.getUint16(first + 2 * palette));
  copied.setUint16(first + 2 * palette, view.getUint16(first));
  return copy;
}

const HEADER = 12;
const RECORD = 16;
const CPAL = 0x4350414c;

/** Where the table of colours begins. */
function palettesAt(view: DataView): number | null {
  const tables = view.byteLength < HEADER ? 0 : view.getUint16(4);
  for (let record = HEADER; record < HEADER + RECORD * tables; record += RECORD) {
    if (record + RECORD > view.byteLength) return null;
    if (view.getUint32(record) === CPAL) return view.getUint32(record + 8);
  }
  return null;
}
