// Makes two small fonts whose glyphs are whole words in Amiri: the names of the surahs, and the names of the juz with
// the frame around a surah's name.
import * as harfbuzz from 'harfbuzzjs';
// biome-ignore lint/correctness/noUnresolvedImports: the linter takes its name for a file
import opentype from 'opentype.js';
import { FRAME_EM, frame } from './frame.mjs';
import { readBytes, surahs } from './packages.mjs';

const EM = 1024;
const ASCENDER = 800;
const DESCENDER = -224;
const FIRST_CODE = 0xe000;
const LETTERS = 690;
const RAISED = 150;
/** How far a word may reach down and up inside the frame. */
const [LOWEST, HIGHEST] = [-145, 720];

const ONES = ['', 'الحادي', 'الثاني', 'الثالث', 'الرابع', 'الخامس', 'السادس', 'السابع', 'الثامن', 'التاسع'];

/** The glyphs begin at U+E000: the word "surah", then the 114 names. */
export const surahNames = () =>
  font('Velmo Surah Names', [
    word('سورة', { before: EM / 4 }),
    ...surahs.map((surah) => word(unvowelled(surah.name))),
  ]);

/** The frame, then the names of the 30 juz. */
export const common = () =>
  font('Velmo Quran Common', [
    { path: frame(EM, (ASCENDER + DESCENDER) / 2), advanceWidth: FRAME_EM * EM },
    ...Array.from({ length: 30 }, (_, i) => word(`الجزء ${ordinal(i + 1)}`)),
  ]);

function font(familyName, glyphs) {
  const notdef = new opentype.Glyph({ name: '.notdef', advanceWidth: EM / 2, path: new opentype.Path() });
  const named = glyphs.map(
    (glyph, i) => new opentype.Glyph({ ...glyph, name: `word${i}`, unicode: FIRST_CODE + i }),
  );
  const made = new opentype.Font({
    familyName,
    styleName: 'Regular',
    unitsPerEm: EM,
    ascender: ASCENDER,
    descender: DESCENDER,
    glyphs: [notdef, ...named],
  });
  return Buffer.from(made.toArrayBuffer());
}

const amiri = new harfbuzz.Font(
  new harfbuzz.Face(new harfbuzz.Blob(readBytes('@expo-google-fonts/amiri/700Bold/Amiri_700Bold.ttf'))),
);
amiri.setScale(LETTERS, LETTERS);

/** Shapes a text and joins its letters into one glyph, with some space before it. */
function word(text, { before = 0 } = {}) {
  const buffer = new harfbuzz.Buffer();
  buffer.addText(text);
  buffer.guessSegmentProperties();
  harfbuzz.shape(amiri, buffer);
  const strokes = [];
  let width = 0;
  for (const { codepoint, xOffset, yOffset, xAdvance } of buffer.getGlyphInfosAndPositions()) {
    for (const { type, values } of amiri.glyphToJson(codepoint))
      strokes.push([type, values.map((value, i) => value + (i % 2 ? yOffset : width + xOffset))]);
    width += xAdvance;
  }
  const heights = strokes.flatMap(([, values]) => values.filter((_, i) => i % 2));
  const [low, high] = [Math.min(...heights), Math.max(...heights)];
  const scale = Math.min(1, (HIGHEST - LOWEST) / (high - low));
  const raised = Math.min(Math.max(RAISED, LOWEST - scale * low), HIGHEST - scale * high);
  const path = new opentype.Path();
  for (const [type, values] of strokes)
    draw(
      path,
      type,
      values.map((value, i) => scale * value + (i % 2 ? raised : before)),
    );
  return { path, advanceWidth: Math.round(before + scale * width) };
}

function draw(path, type, at) {
  if (type === 'M') path.moveTo(...at);
  else if (type === 'L') path.lineTo(...at);
  else if (type === 'Q') path.quadTo(...at);
  else if (type === 'C') path.curveTo(...at);
  else path.close();
}

const unvowelled = (text) =>
  text
    .normalize('NFC')
    .replace(/[\u0640\u064b-\u065f\u0670\u06d6-\u06ed]/g, '')
    .replace(/ٱ/g, 'ا');

function ordinal(number) {
  const [tens, one] = [Math.floor(number / 10), number % 10];
  if (number === 1) return 'الأول';
  if (tens === 0) return ONES[one];
  if (tens === 1) return one ? `${ONES[one]} عشر` : 'العاشر';
  const round = tens === 2 ? 'العشرون' : 'الثلاثون';
  return one ? `${ONES[one]} و${round}` : round;
}
