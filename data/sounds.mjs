// Spells how the Quran's words sound in a correct recitation, in the phonemes of the recogniser: the rules of tajweed, by
// their usual names. What a letter sounds like depends on its neighbours alone.
import { endsInPause, heardLetters, SAKTAH } from './heard-letters.mjs';

/** Hummed through the nose, without the letter itself. */
const HUMMED_NOON = 'ںںں';
const HUMMED_MEEM = '۾۾۾';
const ECHO = 'ڇ';
const KASRA = '\u0650';

/** An ayah's words, and the indices of those after which a pause sign allows a stop. */
export function wordsAndStops(ayah) {
  const words = [];
  const stops = new Set();
  for (const token of ayah.split(' ')) {
    if (token === SAKTAH) words.push(words.pop() + token);
    else if (!/^[\u06d6-\u06db\u06de\u06e9]$/.test(token)) words.push(token);
    else if (/[\u06d6-\u06d8\u06da]/.test(token)) stops.add(words.length - 1);
  }
  return { words, stops };
}

/**
 * The phonemes of an ayah, one text for each word. A sound that merges into the next word is part of that word. The
 * reciter stops after the last word, and after those whose indices are in `stops`.
 */
export function ayahSounds(words, stops = new Set()) {
  const sounds = [];
  words.forEach((word, index) => {
    if (stops.has(index) || endsInPause(word) || index === words.length - 1)
      sounds.push(...phraseSounds(words.slice(sounds.length, index + 1)));
  });
  return sounds;
}

/** The phonemes of words that are said without a pause. */
function phraseSounds(words) {
  const sounds = words.map(() => '');
  const letters = heardLetters(words);
  letters.forEach((letter, i) => {
    sounds[letter.word] += letterSounds(letter, letters[i - 1], letters[i + 1]);
  });
  if (words.at(-1).endsWith(SAKTAH)) sounds.push(sounds.pop() + SAKTAH);
  return sounds;
}

/** The phonemes of a letter between its neighbours. The first rule that fits decides. */
function letterSounds(now, before, after) {
  const { letter, vowel } = now;

  // Hamzat al-wasl, the alef that some words begin with, is silent after another word.
  if (letter === 'ٱ') return '';

  // Madd: a long vowel.
  if (/[اۥۦـ]/.test(letter)) return letter.repeat(vowelLength(after));

  const consonant = letter.repeat(consonantLength(now, before, after));
  if (vowel) return consonant + vowel;

  // Idgham: a letter without a vowel merges into a doubled one, and a noon into the next word's waw or yeh.
  if (after?.isDoubled || humsInto(now, after)) return '';

  // Before hamzat al-wasl the noon of a tanween gets a kasra, as two letters without a vowel can't meet.
  if (letter === 'ن' && after?.letter === 'ٱ') return `ن${KASRA}`;

  // Iqlab: before a beh, a noon turns into a hummed meem. Ikhfa shafawi: a meem is hummed there too.
  if (/[نم]/.test(letter) && after?.letter === 'ب') return HUMMED_MEEM;

  // Ikhfa: before these letters, a noon is only hummed.
  if (letter === 'ن' && /[تثجدذزسشصضطظفقك]/.test(after?.letter)) return HUMMED_NOON;

  // Qalqalah: these letters echo. A tah before a teh doesn't, as it half merges into it.
  if (/[قطبجد]/.test(letter) && !(letter === 'ط' && after?.letter === 'ت')) return consonant + ECHO;

  // Izhar: any other letter is pronounced clearly.
  return consonant;
}

/** Idgham with ghunnah: whether a noon hums on in the waw or yeh of the next word. */
const humsInto = (now, next) =>
  now?.letter === 'ن' && !now.vowel && /[وي]/.test(next?.letter) && next.word > now.word;

/** Counts that a long vowel lasts, by the letter after it. */
function vowelLength(after) {
  // Before hamzat al-wasl only the short vowel is left.
  if (after?.letter === 'ٱ') return 0;
  // Madd muttasil; munfasil if the hamza is in the next word.
  if (after?.letter === 'ء') return 4;
  // Madd lazim: before a doubled letter or a sukun.
  if (after?.isDoubled || after?.hasSukun) return 6;
  // Madd 'arid: before a vowel that is dropped at a stop.
  if (after?.vowel === '') return 4;
  // Madd tabi'i: its natural length.
  return 2;
}

/** How many times a consonant is written, for how long it is held. */
function consonantLength(now, before, after) {
  const { letter, vowel, hasSukun, isDoubled } = now;
  // Ghunnah: a doubled noon or meem hums, less if its vowel is dropped at a stop.
  if (isDoubled && /[نم]/.test(letter)) return vowel ? 4 : 3;
  if (isDoubled) return 2;
  if (humsInto(before, now)) return 3;
  // Leen: a waw or yeh with sukun glides, longest in the name of the letter ayn.
  if (/[وي]/.test(letter) && hasSukun) return after?.hasSukun ? 5 : 2;
  return 1;
}
