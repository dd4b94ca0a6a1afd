import { clamp } from '@/core/numbers';
import { SURAHS } from './surahs';

// Where each juz, page, ruku and other part of the Quran begins.

export type AyahRef = { surah: number; ayah: number };

/** The place itself, or the nearest one if there is no such ayah. */
export function nearestAyah(surah: number, ayah: number): AyahRef {
  const within = clamp(surah, 1, SURAHS.length);
  return { surah: within, ayah: clamp(ayah, 1, SURAHS[within - 1].ayahs) };
}

/** The ayahs `from` to `to` of one surah, both included. */
export type Portion = { surah: number; from: number; to: number };

/** The numbers of a portion's ayahs. */
export const ayahNumbers = ({ from, to }: Pick<Portion, 'from' | 'to'>): number[] =>
  Array.from({ length: to - from + 1 }, (_, at) => from + at);

/** Surah and ayah where each unit begins. A unit runs to the ayah before the next one. */
export type Starts = readonly (readonly [surah: number, ayah: number])[];

const units = require('../../data/built/units.json') as {
  juz: Starts;
  pages: Starts;
  rukus: Starts;
  hizbQuarters: Starts;
  manzils: Starts;
  /** Words of every ayah, two base-36 digits each. */
  words: string;
};

export const JUZ_STARTS = units.juz;
/** The pages of the Madinah mushaf. */
export const PAGE_STARTS = units.pages;
export const RUKU_STARTS = units.rukus;
export const HIZB_QUARTER_STARTS = units.hizbQuarters;
export const MANZIL_STARTS = units.manzils;

/** The ayahs of prostration; 1 marks those on which all schools agree that it is due. */
export const SAJDAHS: readonly (readonly [surah: number, ayah: number, obligatory: 0 | 1])[] = [
  [7, 206, 0],
  [13, 15, 0],
  [16, 50, 0],
  [17, 109, 0],
  [19, 58, 0],
  [22, 18, 0],
  [22, 77, 0],
  [25, 60, 0],
  [27, 26, 0],
  [32, 15, 1],
  [38, 24, 0],
  [41, 38, 1],
  [53, 62, 1],
  [84, 21, 0],
  [96, 19, 1],
];

/** Each juz is called by its opening words. */
export const JUZ_NAMES: readonly { name: string; arabic: string }[] = [
  { name: 'Alif Lam Mim', arabic: 'الٓمٓ' },
  { name: 'Sayaqul', arabic: 'سَيَقُولُ' },
  { name: 'Tilka’r-Rusul', arabic: 'تِلْكَ ٱلرُّسُلُ' },
  { name: 'Lan Tanalu', arabic: 'لَن تَنَالُوا۟' },
  { name: 'Wal-Muhsanat', arabic: 'وَٱلْمُحْصَنَٰتُ' },
  { name: 'La Yuhibbullah', arabic: 'لَا يُحِبُّ ٱللَّهُ' },
  { name: 'Wa Idha Sami‘u', arabic: 'وَإِذَا سَمِعُوا۟' },
  { name: 'Wa Law Annana', arabic: 'وَلَوْ أَنَّنَا' },
  { name: 'Qalal-Mala’', arabic: 'قَالَ ٱلْمَلَأُ' },
  { name: 'Wa‘lamu', arabic: 'وَٱعْلَمُوٓا۟' },
  { name: 'Ya‘tadhirun', arabic: 'يَعْتَذِرُونَ' },
  { name: 'Wa Ma Min Dabbah', arabic: 'وَمَا مِن دَآبَّةٍ' },
  { name: 'Wa Ma Ubarri’u', arabic: 'وَمَآ أُبَرِّئُ' },
  { name: 'Rubama', arabic: 'رُّبَمَا' },
  { name: 'Subhanalladhi', arabic: 'سُبْحَٰنَ ٱلَّذِىٓ' },
  { name: 'Qala Alam', arabic: 'قَالَ أَلَمْ' },
  { name: 'Iqtaraba', arabic: 'ٱقْتَرَبَ' },
  { name: 'Qad Aflaha', arabic: 'قَدْ أَفْلَحَ' },
  { name: 'Wa Qalalladhina', arabic: 'وَقَالَ ٱلَّذِينَ' },
  { name: 'Amman Khalaqa', arabic: 'أَمَّنْ خَلَقَ' },
  { name: 'Utlu Ma Uhiya', arabic: 'ٱتْلُ مَآ أُوحِىَ' },
  { name: 'Wa Man Yaqnut', arabic: 'وَمَن يَقْنُتْ' },
  { name: 'Wa Mali', arabic: 'وَمَا لِىَ' },
  { name: 'Fa Man Azlamu', arabic: 'فَمَنْ أَظْلَمُ' },
  { name: 'Ilayhi Yuraddu', arabic: 'إِلَيْهِ يُرَدُّ' },
  { name: 'Ha Mim', arabic: 'حمٓ' },
  { name: 'Qala Fa Ma Khatbukum', arabic: 'قَالَ فَمَا خَطْبُكُمْ' },
  { name: 'Qad Sami‘a', arabic: 'قَدْ سَمِعَ ٱللَّهُ' },
  { name: 'Tabarakalladhi', arabic: 'تَبَٰرَكَ ٱلَّذِى' },
  { name: '‘Amma', arabic: 'عَمَّ' },
];

/** The number of ayahs before each surah; the last entry is the number of all ayahs. */
const offsets = runningSums(SURAHS.map((surah) => surah.ayahs));

export const AYAH_COUNT = offsets[114];
export const JUZ_COUNT = JUZ_STARTS.length;
export const PAGE_COUNT = PAGE_STARTS.length;
export const RUKU_COUNT = RUKU_STARTS.length;

export const juzOf = (surah: number, ayah: number) => unitOf(JUZ_STARTS, surah, ayah);
export const pageOf = (surah: number, ayah: number) => unitOf(PAGE_STARTS, surah, ayah);
export const rukuOf = (surah: number, ayah: number) => unitOf(RUKU_STARTS, surah, ayah);
export const hizbQuarterOf = (surah: number, ayah: number) => unitOf(HIZB_QUARTER_STARTS, surah, ayah);
export const hizbOf = (surah: number, ayah: number) => Math.ceil(hizbQuarterOf(surah, ayah) / 4);
export const manzilOf = (surah: number, ayah: number) => unitOf(MANZIL_STARTS, surah, ayah);

export const juzPortions = (juz: number) => portionsOf(JUZ_STARTS, juz);
export const pagePortions = (page: number) => portionsOf(PAGE_STARTS, page);

export const portionAyahs = (portions: readonly Portion[]) =>
  portions.reduce((sum, { from, to }) => sum + to - from + 1, 0);

export const surahRukus = (surah: number) => rukuOf(surah, SURAHS[surah - 1].ayahs) - rukuOf(surah, 1) + 1;

export function sajdahAt(surah: number, ayah: number) {
  const sajdah = SAJDAHS.find((row) => row[0] === surah && row[1] === ayah);
  return sajdah && { obligatory: sajdah[2] === 1 };
}

/** The place of an ayah in the whole Quran, counted from 0; an address outside it gives the nearest. */
export function ayahIndex(surah: number, ayah: number) {
  const s = clamp(surah, 1, 114);
  return offsets[s - 1] + clamp(ayah, 1, SURAHS[s - 1].ayahs) - 1;
}

export function ayahAt(index: number): AyahRef {
  const at = clamp(index, 0, AYAH_COUNT - 1);
  const surah = lastWhere(114, (row) => offsets[row] <= at) + 1;
  return { surah, ayah: at - offsets[surah - 1] + 1 };
}

export function ayahWords(surah: number, ayah: number) {
  if (!SURAHS[surah - 1] || ayah < 1 || ayah > SURAHS[surah - 1].ayahs) return 0;
  const index = ayahIndex(surah, ayah);
  return wordsBetween(index, index);
}

/** Words from one place in the Quran to another, both ayahs included. */
export function wordsBetween(first: number, last: number) {
  const from = Math.max(first, 0);
  const to = Math.min(last, AYAH_COUNT - 1);
  return to < from ? 0 : wordSums()[to + 1] - wordSums()[from];
}

export const quranWords = () => wordSums()[AYAH_COUNT];

let sums: number[] | undefined;

function wordSums() {
  sums ??= runningSums(
    Array.from({ length: AYAH_COUNT }, (_, i) => parseInt(units.words.slice(2 * i, 2 * i + 2), 36)),
  );
  return sums;
}

function runningSums(counts: number[]) {
  const result = [0];
  for (const count of counts) result.push(result[result.length - 1] + count);
  return result;
}

/** No surah has a thousand ayahs, so these keys rise as the Quran does. */
const key = (surah: number, ayah: number) => surah * 1000 + ayah;

function unitOf(starts: Starts, surah: number, ayah: number) {
  return lastWhere(starts.length, (row) => key(...starts[row]) <= key(surah, ayah)) + 1;
}

function portionsOf(starts: Starts, unit: number): Portion[] {
  if (!starts[unit - 1]) return [];
  const [firstSurah, firstAyah] = starts[unit - 1];
  const [endSurah, endAyah] = starts[unit] ?? [115, 1];
  return SURAHS.slice(firstSurah - 1, endSurah)
    .map(({ number, ayahs }) => ({
      surah: number,
      from: number === firstSurah ? firstAyah : 1,
      to: number === endSurah ? endAyah - 1 : ayahs,
    }))
    .filter(({ from, to }) => from <= to);
}

/** The last of `count` rows for which `holds` is true, where it is true up to some row and false after it. */
function lastWhere(count: number, holds: (row: number) => boolean) {
  let low = 0;
  let high = count - 1;
  while (low < high) {
    const middle = Math.ceil((low + high) / 2);
    if (holds(middle)) low = middle;
    else high = middle - 1;
  }
  return low;
}
