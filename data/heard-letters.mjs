// Spells the Quran's words with the letters that are heard: without the silent ones, and as a reciter begins and stops.
// Looks at each word alone; sounds.mjs knows what neighbouring letters do to each other.
//
// The signs: \u064b to \u064d tanween, \u064e fatha, \u064f damma, \u0650 kasra, \u0651 shadda (doubles a letter),
// \u0652 sukun (no vowel), \u0670 small alef.

/** A short pause without a breath. */
export const SAKTAH = '\u06dc';

/** Stands in for the vowel that a reciter drops at a stop. The mushaf has no sign for it. */
const DROPPED = '\u06e1';

/** The single letters that open some surahs are read by their names. */
const NAMES = {
  ا: 'ءَلِف',
  ل: 'لَام',
  م: 'مِيم',
  ص: 'صَاد',
  ر: 'رَا',
  ك: 'كَاف',
  ه: 'هَا',
  ي: 'يَا',
  ع: 'عَين',
  ط: 'طَا',
  س: 'سِين',
  ح: 'حَا',
  ق: 'قَاف',
  ن: 'نُون',
};
/** These words have no vowel signs. */
const isNames = (word) => /^[\p{L}\u0653]+$/u.test(word);

/** Whether a word never merges into the next, even if the reciter goes on. */
export const endsInPause = (word) => word.endsWith(SAKTAH) || isNames(word);

/**
 * The letters of words that are said without a pause, with the indices of their words. Long vowels are letters of their
 * own: ا, ۥ and ۦ, and ـ for the bent one of 11:41. A letter that only loses its vowel to a stop has no sukun.
 */
export const heardLetters = (words) =>
  words.flatMap((word, index) => {
    let text = withoutSilent(isNames(word) ? spelledNames(word) : word);
    if (index === 0) text = begun(text);
    text = index === words.length - 1 ? stopped(text) : joined(text);
    return Array.from(plain(text).matchAll(/(\p{L})(\p{M}*)/gu), ([, letter, signs]) => {
      const vowel = /[\u0619\u064e-\u0650\u06ea]/.exec(signs)?.[0] ?? '';
      const hasSukun = !vowel && !signs.includes(DROPPED);
      return { word: index, letter, vowel, hasSukun, isDoubled: signs.includes('\u0651') };
    });
  });

const spelledNames = (word) =>
  word
    .replace(/(\p{L})\u0653?/gu, (_, letter) => NAMES[letter])
    // A meem or noon merges into the meem of the next name.
    .replace(/[من]م/g, 'م\u0651');

const withoutSilent = (word) =>
  word
    // Letters marked as silent. Also the signs for length and merging, as these follow from the neighbours.
    .replace(/.\u06df|[\u0653\u06e2\u06ed]|\u06dc$/g, '')
    // The name of Allah has a long vowel that isn't written.
    .replace(/(?<=ل\p{M}*ل\u0651\u064e)(?=ه\p{M}(م\u0651\u064e)?$)/u, 'ا');

const begun = (word) =>
  word
    // A first letter is only doubled when the word before merges into it.
    .replace(/^(.)\u0651/, '$1')
    // Hamzat al-wasl sounds now, with a fatha in the article,
    .replace(/^ٱ(?=ل(?![\u064e-\u0650]))/, 'ء\u064e')
    // with a damma if the third letter has one (not in the nouns ism, ibn and imru),
    .replace(/^ٱ(?!س.م|ب.ن|م.ر)(?=\p{L}\p{M}*\p{L}\u0651?\u064f)/u, 'ء\u064f')
    // else with a kasra.
    .replace(/^ٱ/, 'ء\u0650');

/** Waqf: a stop drops the last vowel. */
const stopped = (word) =>
  word
    // A teh marbuta becomes a heh.
    .replace(/ة.*/, `ه${DROPPED}`)
    // A tanween with fatha becomes a long vowel.
    .replace(/\u064b[اى]?$/, '\u064eا')
    // The endings "-hu" and "-hi" lose their long vowel.
    .replace(/(?<=ه.)[ۥۦ]$/, '')
    .replace(/[\u064c-\u0650]$/, DROPPED);

const joined = (word) =>
  word
    // This alef is only heard at a stop.
    .replace(/ا\u06e0$/, '')
    // A tanween is a vowel and a noon.
    .replace(/\u064b[اى]?$/, '\u064eن')
    .replace(/\u064c$/, '\u064fن')
    .replace(/\u064d$/, '\u0650ن');

/** Spells each sound in one way only. */
const plain = (word) =>
  word
    // Hamza, whatever carries it.
    .replace(/[أإؤئ]|[ـ\u0670]\u0654/g, 'ء')
    .replace(/ة/, 'ت')
    // The waw or yeh below a small alef is silent.
    .replace(/[وى]?\u0670/g, 'ا')
    // With a sign, a yeh is a consonant. Without one, yeh and waw make a kasra or damma long; any other ى is an alef.
    .replace(/[ىۦ](?=\p{M})/gu, 'ي')
    .replace(/(?<=\u0650)[ىي](?![\u064b-\u0652])/g, 'ۦ')
    .replace(/(?<=\u064f)و(?![\u064b-\u0652])/g, 'ۥ')
    .replace(/ى/g, 'ا')
    // Signs of single words: a bent vowel (imalah), a softened hamza (tashil), a noon whose damma only the lips show
    // (ishmam), a small noon, and a sad that is read as a seen.
    .replace(/(?<=\u06ea)ا/, 'ـ')
    .replace(/ا\u06ec/, 'ٲ')
    .replace(/\u06eb/, 'ن\u0619')
    .replace(/\u06e8/, 'ن')
    .replace(/ص\u06dc/, 'س');
