// The sounds that the model tells apart.

/** Fatha, damma, kasra. */
export const SHORT_VOWELS = ['\u064e', '\u064f', '\u0650'] as const;

const SINGLE = [...'ءابتثجحخدذرزسشصضطظعغفقكلمنهوي', ...SHORT_VOWELS, ...'\u0619ـٲڇں\u06dcۥۦ\u06ea۾'];

const withVowels = (letters: string, times: number) =>
  [...letters].flatMap((letter) => SHORT_VOWELS.map((vowel) => letter.repeat(times) + vowel));

/** No word of the Quran holds these. */
const UNHEARD = ['حح\u064f', 'خخ\u064f', 'ييي\u0650'];

const SOUNDS = [
  ...SINGLE,
  ...withVowels('ءبتثجحخدذرزسشصضطظعغفقكلمنهوي', 1),
  ...withVowels('بتثجحخدذرزسشصضطظعفقكلهوي', 2),
  ...withVowels('وي', 3),
  ...withVowels('من', 4),
  ...'اا تت حح رر سس ــ فف كك لل وو يي ۥۥ ۦۦ ممم ننن ووو ييي ںںں ۾۾۾'.split(' '),
  ...'اااا ۥۥۥۥ ۦۦۦۦ ااااا ييييي ۥۥۥۥۥ ۦۦۦۦۦ اااااا ۥۥۥۥۥۥ ۦۦۦۦۦۦ'.split(' '),
  ...'بڇ جڇ دڇ طڇ قڇ ببڇ ججڇ ددڇ ققڇ ر\u06ea ل\u06dc ن\u06dc اا\u06dc ن\u0619'.split(' '),
];

/** The model's classes, in order: the sounds by length and spelling, and last the blank. */
export const TOKENS: readonly string[] = [
  ...SOUNDS.filter((sound) => !UNHEARD.includes(sound)).sort(
    (one, other) => one.length - other.length || (one < other ? -1 : 1),
  ),
  '<blank>',
];

export const VOCAB_SIZE = TOKENS.length;
export const BLANK_ID = VOCAB_SIZE - 1;
