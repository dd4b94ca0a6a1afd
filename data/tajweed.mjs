// Marks the tajweed rules in the Madinah text. Its own signs already show most of them: a letter that merges into the
// next has no sign, an open tanween is hidden or merged, a wave prolongs.
import assert from 'node:assert/strict';

const SUKUN = '\u06e1';
const SHADDA = '\u0651';
const SILENT = '\u0652';
const MADD = '\u0653';
const SMALL_ALEF = '\u0670';
const ALEF_WASLA = '\u0671';

const LETTER = /[\u0621-\u063a\u0641-\u064a\u0671\u0640\u06e5\u06e6]/;
const PAUSE = /[\u06d6-\u06db]/;
const SMALL_MEEM = /[\u06e2\u06ed]/;
const OPEN_TANWEEN = /[\u0656\u0657\u065e]/;
const FATHATAN = /[\u064b\u0657]/;
/** The signs that show how a letter sounds. */
const VOICED = /[\u064b-\u0652\u0656\u0657\u065e\u06e1\u06e2\u06ed]/;

const VOWEL_LETTERS = 'اويى\u06e5\u06e6';
const HIDING = 'تثجدذزسشصضطظفقك';
const MERGING = 'ينمو';
const ECHOING = 'قطبجد';
const NEAR_PAIRS = ['قك', 'لر'];

/** The letter that marks each rule, in the order of `TAJWEED_RULES` in core/quran/tajweed.ts. */
export const RULE = {
  hamzaWasl: 'a',
  laamShamsiyah: 'b',
  maddNormal: 'c',
  maddPermissible: 'd',
  maddNecessary: 'e',
  maddObligatory: 'f',
  idghamWithoutGhunnah: 'g',
  silent: 'h',
  ghunnah: 'i',
  qalqalah: 'j',
  ikhfa: 'k',
  ikhfaShafawi: 'l',
  idghamWithGhunnah: 'm',
  idghamShafawi: 'n',
  iqlab: 'o',
  idghamMutajanisayn: 'p',
  idghamMutaqaribayn: 'q',
};

/** Rules by which a letter merges into the next one, so that both are marked. */
const MERGED = [RULE.idghamWithGhunnah, RULE.idghamShafawi];

/** The text with each marked part as its rule's letter and the part in braces. Removes quarter and sajdah signs. */
export function markTajweed(text) {
  const body = text
    .replace(/^۞[ \u00a0]?/, '')
    .replace(/[ \u00a0]?۩$/, '')
    .replace(/\u00a0/g, ' ');
  const pieces = cut(body);
  const letters = pieces.filter((piece) => piece.isLetter);
  letters.forEach((letter, i) => {
    const rule = ruleAt(letters, i);
    letter.rule ??= rule;
    if (MERGED.includes(rule)) sounding(letters, i + 1).rule ??= rule;
  });
  const marked = pieces
    .map(({ base, marks, rule }) => (rule ? `{${rule}${base}${marks}}` : base + marks))
    .join('');
  assert.equal(marked.replace(/\{.|\}/g, ''), body);
  return marked;
}

/** Splits a text into letters with their marks, and the spaces between words. */
function cut(text) {
  const pieces = [];
  let word = 0;
  for (const character of text) {
    const last = pieces.at(-1);
    if (character === ' ') word += 1;
    const isLetter = LETTER.test(character);
    if (isLetter || character === ' ' || !last?.isLetter)
      pieces.push({ base: character, marks: '', word, isLetter });
    else last.marks += character;
  }
  return pieces;
}

function ruleAt(letters, i) {
  const { base, marks, word } = letters[i];
  const next = letters[i + 1];
  const before = letters[i - 1];
  const bare = !VOICED.test(marks);
  const nextInWord = next?.word === word ? next : undefined;

  if (base === ALEF_WASLA && i > 0) return RULE.hamzaWasl;
  if (marks.includes(SILENT)) return RULE.silent;
  if (base === 'ل' && bare && opensArticle(before) && nextInWord?.marks.includes(SHADDA) && next.base !== 'ل')
    return RULE.laamShamsiyah;
  if (SMALL_MEEM.test(marks) && !PAUSE.test(marks)) return RULE.iqlab;
  if ('نم'.includes(base) && marks.includes(SHADDA)) return RULE.ghunnah;
  if (OPEN_TANWEEN.test(marks) || (base === 'ن' && bare)) {
    const rule = noonRule(letters, i);
    if (rule !== undefined) return rule;
  }
  if (base === 'م' && bare && next && !PAUSE.test(marks))
    return { م: RULE.idghamShafawi, ب: RULE.ikhfaShafawi }[next.base];
  if (ECHOING.includes(base) && (marks.includes(SUKUN) || !next)) return RULE.qalqalah;
  if (bare && next?.marks.includes(SHADDA) && !`${VOWEL_LETTERS}ٱ\u0640`.includes(base) && base !== next.base)
    return NEAR_PAIRS.includes(base + next.base) ? RULE.idghamMutaqaribayn : RULE.idghamMutajanisayn;
  if (marks.includes(MADD) && base !== 'أ') return maddRule(letters[i], nextInWord);
  if (i === letters.length - 2 && isLongVowel(letters[i], before)) return RULE.maddPermissible;
  if (marks.includes(SMALL_ALEF) || '\u06e5\u06e6'.includes(base)) return RULE.maddNormal;
}

/**
 * The rule for a noon without vowel or an open tanween, by the next letter. Null if it is pronounced clearly, undefined
 * if another rule may hold.
 */
function noonRule(letters, i) {
  const { base, marks, word } = letters[i];
  const next = sounding(letters, i + 1);
  if (!next) return undefined;
  if (letters.slice(i, letters.indexOf(next)).some((letter) => PAUSE.test(letter.marks))) return null;
  const acrossWords = next.word !== word;
  if (base === 'ن' && !OPEN_TANWEEN.test(marks) && !acrossWords && !HIDING.includes(next.base))
    return undefined;
  if ('لر'.includes(next.base)) return RULE.idghamWithoutGhunnah;
  if (acrossWords && MERGING.includes(next.base)) return RULE.idghamWithGhunnah;
  return HIDING.includes(next.base) ? RULE.ikhfa : null;
}

/** The rule for how long a letter under a wave is prolonged. */
function maddRule({ base, marks }, nextInWord) {
  if (PAUSE.test(marks) && !nextInWord) return null;
  const beforeDouble = nextInWord && (nextInWord.marks.includes(SHADDA) || nextInWord.marks.includes(SUKUN));
  const openingLetter = marks.replace(PAUSE, '') === MADD && !VOWEL_LETTERS.includes(base);
  return beforeDouble || openingLetter ? RULE.maddNecessary : RULE.maddObligatory;
}

const opensArticle = (letter) =>
  letter?.base === ALEF_WASLA || (letter?.base === 'ل' && letter.marks.includes('\u0650'));

function isLongVowel({ base, marks }, before) {
  if (marks.includes(SMALL_ALEF)) return true;
  const vowel = { ا: '\u064e', و: '\u064f', ي: '\u0650', ى: '' }[base];
  return vowel !== undefined && !VOICED.test(marks) && !!before?.marks.includes(vowel);
}

/** The next letter that is pronounced. */
function sounding(letters, from) {
  return letters.find((letter, i) => {
    if (i < from || letter.base === ALEF_WASLA || letter.marks.includes(SILENT)) return false;
    const seat = letter.base === 'ى' || (letter.base === 'ا' && !VOICED.test(letter.marks));
    return !(seat && FATHATAN.test(letters[i - 1]?.marks));
  });
}
