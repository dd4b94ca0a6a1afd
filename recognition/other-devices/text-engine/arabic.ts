const SIGNS = /[\ufeff\u0610-\u061a\u064b-\u065f\u0670\u06d6-\u06ed\u0640]/g;
const LETTERS: readonly (readonly [RegExp, string])[] = [
  [/[أإآٱ]/g, 'ا'],
  [/ة/g, 'ه'],
  [/ى/g, 'ي'],
];

/** The form in which texts are compared: bare letters, some of them alike, and single spaces. */
export const normalizeArabic = (text: string) =>
  words(LETTERS.reduce((now, [letters, one]) => now.replace(letters, one), text.replace(SIGNS, ''))).join(
    ' ',
  );

export const words = (text: string) => text.split(/\s+/).filter(Boolean);

export const compact = (text: string) => text.replaceAll(' ', '');
