// Spells how the Quran's words sound in a correct recitation, in the phonemes of the recogniser. The reciter stops only
// at the last word of each ayah.

const FATHA = 'َ',
  DAMMA = 'ُ',
  KASRA = 'ِ',
  SHADDA = 'ّ',
  SUKUN = 'ْ',
  MADDAH = 'ٓ',
  DAGGER = 'ٰ';
const TANWEEN = { 'ً': FATHA, 'ٌ': DAMMA, 'ٍ': KASRA };
const LONG = { [FATHA]: 'ا', [DAMMA]: 'ۥ', [KASRA]: 'ۦ' };
const SILENT = '۟',
  SILENT_JOINED = '۠',
  SMALL_WAW = 'ۥ',
  SMALL_YEH = 'ۦ',
  PAUSE_OF_BREATH = 'ۜ';
const HAMZAS = /[ءأإؤئ]/;
/** Ikhfa of noon, and of meem before beh; the echo of a stopped qaf, tah, beh, jeem or dal. */
const HIDDEN_NOON = 'ںںں',
  HIDDEN_MEEM = '۾۾۾',
  ECHO = 'ڇ';

/** The single letters that open some surahs are read by their names. */
const NAMES = {
  ا: 'ءَلِف',
  ل: 'لَاااااام',
  م: 'مِۦۦۦۦۦۦم',
  ص: 'صَااااااد',
  ر: 'رَاا',
  ك: 'كَااااااف',
  ه: 'هَاا',
  ي: 'يَاا',
  ع: 'عَيييييـن',
  ط: 'طَاا',
  س: 'سِۦۦۦۦۦۦن',
  ح: 'حَاا',
  ق: 'قَااااااف',
  ن: 'نُۥۥۥۥۥۥن',
};
const isNames = (word) => /^[اٱلمصركهيعطسحقن\u0653]+$/.test(word) && !/^(ما|لا)$/.test(word);

/** Its long vowel isn't written. */
const NAME_OF_ALLAH = /ل[\u0650\u0651]*ل\u0651\u064eه(?:[\u064e\u064f\u0650]|\u064fم\u0651\u064e)$/;

/** An ayah's words, and the indices of those after which a pause sign allows a stop. */
export function wordsAndStops(ayah) {
  const words = [];
  const stops = new Set();
  for (const token of ayah.split(' ')) {
    if (token === PAUSE_OF_BREATH) words.push(words.pop() + token);
    else if (!/^[\u06d6-\u06db\u06de\u06e9]$/.test(token)) words.push(token);
    else if (/[\u06d6-\u06d8\u06da]/.test(token)) stops.add(words.length - 1);
  }
  return { words, stops };
}

/** The letters of a word, each with its signs. */
function lettersOf(word) {
  const letters = [];
  for (const sign of word) {
    const last = letters.at(-1);
    if (/[\u0621-\u063a\u0641-\u064a\u0671\u0640]/.test(sign))
      letters.push({ letter: sign, vowel: '', signs: '' });
    else if (sign === 'ٔ') last.letter = 'ء';
    else if (sign === SMALL_WAW || sign === SMALL_YEH) letters.push({ letter: sign, vowel: '', signs: '' });
    else if (sign === DAGGER && last.vowel) letters.push({ letter: DAGGER, vowel: '', signs: '' });
    else if (sign === DAGGER)
      last.letter = DAGGER; // the waw or yeh below it is silent
    else if (sign in LONG || sign in TANWEEN) last.vowel = sign;
    else last.signs += sign;
  }
  if (NAME_OF_ALLAH.test(word)) {
    const heh = letters.findLastIndex(({ letter }) => letter === 'ه');
    letters.splice(heh, 0, { letter: DAGGER, vowel: '', signs: '' });
  }
  return letters.filter(
    ({ letter, vowel, signs }) => !signs.includes(SILENT) && (letter !== 'ـ' || vowel || signs),
  );
}

/**
 * The phonemes of an ayah, one text for each word. A sound that merges into the next word is part of that word. `stops`
 * are the indices of further words at which the reciter stops.
 */
export function ayahSounds(words, stops = new Set()) {
  const sounds = [];
  let nasal = false; // a noon has merged into the word's first sound
  words.forEach((word, index) => {
    const last = index === words.length - 1 || stops.has(index);
    const first = index === 0 || stops.has(index - 1);
    const spoken = recite(word, { first, last, nasal, next: last ? '' : words[index + 1] });
    sounds.push(spoken.text);
    nasal = spoken.nasalNext;
  });
  return sounds;
}

function recite(word, { first, last, nasal, next }) {
  const breath = word.endsWith(PAUSE_OF_BREATH);
  if (isNames(word)) return { text: lettersByName(word), nasalNext: false };
  const letters = lettersOf(breath ? word.slice(0, -1) : word);
  if (last && letters.at(-2)?.letter === 'ه' && [SMALL_WAW, SMALL_YEH].includes(letters.at(-1).letter))
    letters.pop();
  const meets = breath ? [] : lettersOf(next ?? '');
  let text = '';
  let nasalNext = false;

  letters.forEach((now, at) => {
    const { letter, vowel, signs } = now;
    const final = at === letters.length - 1;
    const before = letters[at - 1];
    const after = letters[at + 1] ?? (last ? undefined : meets[0]);
    const shadda = signs.includes(SHADDA);
    if (signs.includes(SILENT_JOINED) && !last) return;
    if (letter === 'ٱ') {
      if (first && at === 0) text += openingOf(letters);
      return;
    }

    const length = lengthOf(now, before);
    if (length) {
      if (before && before.vowel in TANWEEN) return;
      const shortened = final && !last && meets[0]?.letter === 'ٱ';
      if (shortened) return;
      text += length.repeat(lengthening({ letters, at, last, signs }));
      return;
    }

    // A bare letter before a doubled one merges into it.
    const bare = !vowel && !signs.includes(SUKUN) && !shadda;
    if (bare && after && (after.signs.includes(SHADDA) || meltsAway(letter, after, final))) {
      if (!/[نم]/.test(letter) || after.signs.includes(SHADDA) || after.letter !== 'ب') {
        if (letter === 'ن' && /[يو]/.test(after.letter) && !after.signs.includes(SHADDA)) nasalNext = true;
        return;
      }
    }

    const sound = consonant(letter, signs, { last: last && final });
    if (letter === 'ن' && (bare || signs.includes(SUKUN)) && after && !breath) {
      const hidden = hiddenNoon(after, final);
      if (hidden !== null) {
        text += hidden;
        return;
      }
    }
    if (letter === 'م' && !vowel && after?.letter === 'ب' && !breath) {
      text += HIDDEN_MEEM;
      return;
    }

    let times = shadda && !(first && at === 0) ? 2 : 1;
    if (times === 2 && /[نم]/.test(letter)) times = 4;
    if (nasal && at === 0 && /[يو]/.test(letter)) times = 3;
    const glide = !vowel && !shadda && /[وي]/.test(sound) && before?.vowel === FATHA;
    if (glide) times = 2;
    const stopped = last && final;
    if (stopped) {
      const long = shadda ? undefined : LONG[before?.vowel];
      if ((long === 'ۥ' && sound === 'و') || (long === 'ۦ' && sound === 'ي')) text += long.repeat(2);
      else if (vowel === 'ً' && letter !== 'ة') text += `${sound.repeat(times)}${FATHA}اا`;
      else if (/[نم]/.test(sound) && shadda) text += sound.repeat(3);
      else text += sound.repeat(times) + (/[قطبجد]/.test(sound) ? ECHO : '');
      return;
    }
    const short = TANWEEN[vowel] ?? vowel;
    const echo = !vowel && /[قطبجد]/.test(sound) && signs.includes(SUKUN) ? ECHO : '';
    text += sound.repeat(times) + short + echo;
    if (vowel in TANWEEN) {
      const silentEnd = letters.slice(at + 1).every((rest) => /[اى]/.test(rest.letter));
      if (last && silentEnd) text += vowel === 'ً' ? 'اا' : '';
      else if (silentEnd) {
        const meeting = meets[0];
        if (!meeting || breath) text += 'ن';
        else if (meeting.letter === 'ٱ') text += `ن${KASRA}`;
        else {
          const hidden = hiddenNoon(meeting, true);
          text += hidden ?? 'ن';
          if (hidden === '' && /[يو]/.test(meeting.letter)) nasalNext = true;
        }
      }
    }
    if (signs.includes('ۨ')) text += HIDDEN_NOON;
    if (signs.includes('۪')) text += '۪';
    if (signs.includes('۫')) text += 'نؙ';
  });
  return { text: breath ? text + PAUSE_OF_BREATH : text, nasalNext };
}

/** The long vowel that a letter stands for, if any. */
function lengthOf({ letter, vowel, signs }, before) {
  if (vowel || signs.includes(SHADDA) || signs.includes(SUKUN)) return null;
  if (letter === DAGGER) return before?.signs.includes('۪') ? 'ـ' : 'ا';
  if (letter === SMALL_WAW || letter === SMALL_YEH) return letter;
  if (letter === 'ا') return signs.includes('۬') ? null : 'ا';
  const short = TANWEEN[before?.vowel] ?? before?.vowel;
  if (letter === 'ى') return short === KASRA ? 'ۦ' : 'ا';
  if (letter === 'و' && short === DAMMA) return 'ۥ';
  if (letter === 'ي' && short === KASRA) return 'ۦ';
  return null;
}

/** Length of a vowel in counts: 4 before a hamza or one letter before a stop, 6 before a vowelless letter, else 2. */
function lengthening({ letters, at, last, signs }) {
  const inWord = letters[at + 1];
  if (signs.includes(MADDAH) && (inWord || !last)) return inWord && !HAMZAS.test(inWord.letter) ? 6 : 4;
  if (last && inWord && at === letters.length - 2) return 4;
  return 2;
}

const meltsAway = (letter, after, final) => letter === 'ن' && final && /[يو]/.test(after.letter);

/** How a noon without vowel sounds before another sound: "" if it merges completely, null if it is unchanged. */
function hiddenNoon({ letter, signs }, betweenWords) {
  if (letter === 'ٱ' || HAMZAS.test(letter) || /[هعحغخ]/.test(letter)) return null;
  if (letter === 'ب') return HIDDEN_MEEM;
  if (/[يونملر]/.test(letter)) return betweenWords || signs.includes(SHADDA) ? '' : null;
  return HIDDEN_NOON;
}

function consonant(letter, signs, { last }) {
  if (HAMZAS.test(letter)) return 'ء';
  if (letter === 'ة') return last ? 'ه' : 'ت';
  if (letter === 'ى' || letter === SMALL_YEH) return 'ي';
  if (letter === 'ص' && signs.includes('ۜ')) return 'س';
  if (letter === 'ا' && signs.includes('۬')) return 'ٲ';
  if (letter === 'ـ') return 'ء';
  return letter;
}

/** A joining hamza sounds only at the start: with a fatha before the article, else with the third letter's vowel. */
function openingOf(letters) {
  const [, second, third] = letters;
  if (second.letter === 'ل' && !(second.vowel && !second.signs.includes(SHADDA))) return `ء${FATHA}`;
  const noun = /^(سم|بن|مر|ثن)/.test(
    letters
      .slice(1, 3)
      .map(({ letter }) => letter)
      .join(''),
  );
  return `ء${third?.vowel === DAMMA && !noun ? DAMMA : KASRA}`;
}

function lettersByName(word) {
  return [...word.replace(/\u0653/g, '')]
    .map((letter) => NAMES[letter])
    .join('')
    .replace('مم', 'مممم')
    .replace('نم', 'مممم')
    .replace(/ـ?ن(?=[صسق])/g, HIDDEN_NOON)
    .replace('ـ', '')
    .replace(/د$/, `د${ECHO}`);
}
