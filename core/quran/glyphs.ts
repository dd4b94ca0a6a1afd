// Names that are one glyph each: the fonts of surah and juz names draw whole words at these codes.

const FIRST = 0xe000;
const glyph = (number: number) => String.fromCharCode(FIRST + number);

/** The frame around a surah's name, in the font of the juz names, and how wide it is in em. */
export const BAND_FRAME = glyph(0);
const BAND_FRAME_EM = 8.046875;

/** A surah's name, with the word "surah" before it if `word` is true. "" if there is no such surah. */
export const surahNameText = (surah: number, word = false) =>
  surah >= 1 && surah <= 114 ? glyph(surah) + (word ? glyph(0) : '') : '';

export const juzNameText = (juz: number) => (juz >= 1 && juz <= 30 ? glyph(juz) : '');

/** How large the frame is drawn in a band: as wide as there is room, and clear of its edges, in whole device pixels. */
export const bandGlyphSize = (width: number, height: number, ratio: number) =>
  Math.floor(Math.min(width / BAND_FRAME_EM, height * 0.94) * ratio) / ratio;
