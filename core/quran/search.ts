import { foldDigits } from '@/core/text/fold';
import { bestMatches, foldName, type NameKeys, named, nameTier } from './names';
import { SURAHS } from './surahs';
import { type AyahRef, JUZ_NAMES, JUZ_STARTS, juzOf, PAGE_STARTS, type Starts } from './units';

// Finds places in the Quran by the text that the user types: "2:255", "page 12", "juz amma", "yaseen", "kahf 10",
// "الملك".

/** A place to go to at once. */
export type QuranGo = AyahRef & { kind: 'ayah' | 'page' | 'juz'; page?: number; juz?: number };

/** `surahs` are numbers, the best match first. */
export type QuranSearchResult = { goes: QuranGo[]; surahs: number[] };

export function searchQuran(typed: string): QuranSearchResult {
  const query = foldDigits(typed).trim();
  const stripped = withoutSurahWord(query);
  if (!query || ONLY_SURAH_WORD.test(query)) return { goes: [], surahs: [] };
  if (stripped !== query && DIGITS.test(stripped)) return { goes: [], surahs: findSurahs(stripped) };

  const ayah = AYAH.exec(stripped);
  if (ayah) return { goes: ayahGo(Number(ayah[1]), Number(ayah[2])), surahs: [] };
  const page = PAGE.exec(query);
  if (page) return { goes: pageGo(Number(page[1])), surahs: [] };
  const juz = JUZ.exec(query)?.[1].trim();
  if (juz && /^\d{1,2}$/.test(juz)) return { goes: juzGo(Number(juz)), surahs: [] };
  if (DIGITS.test(query)) return { goes: pageGo(Number(query)), surahs: findSurahs(query) };

  const goes = juz ? findJuz(query, juzOfSurah).slice(0, 1).flatMap(juzGo) : [];
  if (AYAT_AL_KURSI.test(query)) goes.push(...ayahGo(2, 255));
  const [, name, number] = NAME_AND_AYAH.exec(stripped) ?? [];
  const [surah] = name ? findSurahs(name) : [];
  if (surah) goes.push(...ayahGo(surah, Number(number)));
  return { goes, surahs: findSurahs(stripped) };
}

/** The surahs of a number or a name, the best match first. */
export function findSurahs(typed: string): number[] {
  const query = withoutSurahWord(foldDigits(typed).trim());
  if (DIGITS.test(query)) return numbersLike(Number(query), SURAHS.length);
  const keys = named(query);
  const found = surahNames().map(({ number, names, meaning, arabic }) => {
    const tiers = names.flatMap((name, at) => {
      const tier = nameTier(keys, name);
      return tier === 0 ? [] : at === 0 ? tier : tier + OTHER_NAME_PENALTY;
    });
    const { plain } = keys;
    if (
      plain &&
      (meaning === plain || meaning === `the${plain}` || arabic === plain || arabic === `سورة${plain}`)
    )
      tiers.push(FULL_MATCH);
    const told = plain.length >= 3 && (meaning.includes(plain) || arabic.includes(plain));
    return { number, tier: tiers.length > 0 ? Math.min(...tiers) : told ? PARTIAL_MATCH : 0 };
  });
  return bestMatches(found);
}

/** The juz of a number, of its own name, or of a surah that begins in it. */
export function findJuz(typed: string, juzOf: (surah: number) => number): number[] {
  const query = withoutJuzWord(foldDigits(typed).trim());
  if (DIGITS.test(query)) return numbersLike(Number(query), JUZ_NAMES.length);
  const keys = named(query);
  const own = bestMatches(juzNames().map((name, at) => ({ number: at + 1, tier: nameTier(keys, name) })));
  return [...new Set([...own, ...findSurahs(query).map(juzOf)])];
}

/** The names of all surahs in order, for the search in the car, which is native code. */
export const carSearchIndex = (): SurahFind[] =>
  surahNames().map(({ names, meaning, arabic }) => ({ names, meaning, arabic }));

export type SurahFind = { names: readonly NameKeys[]; meaning: string; arabic: string };

/** Other names of the surahs. */
const OTHER_NAMES: Readonly<Record<number, readonly string[]>> = {
  1: ['Fatihah', 'Alhamd', 'Hamd'],
  9: ['Baraah', 'Taubah'],
  10: ['Jonah'],
  17: ['Bani Israil', 'Isra'],
  32: ['Alif Lam Mim Sajdah', 'Sajdah'],
  35: ['Malaikah'],
  40: ['Mumin'],
  41: ['Ha Mim Sajdah'],
  47: ['Qital'],
  62: ['Juma'],
  67: ['Tabarak'],
  76: ['Dahr'],
  94: ['Inshirah', 'Alam Nashrah'],
  96: ['Iqra'],
  99: ['Zilzal'],
  111: ['Lahab', 'Tabbat'],
  112: ['Tawhid', 'Qul Huwallah'],
};
/** A match with one of them ranks half a tier behind the surah's own name. */
const OTHER_NAME_PENALTY = 0.5;
/** The whole meaning, or the whole Arabic name. */
const FULL_MATCH = 0.5;
/** A match in the meaning or the Arabic name ranks behind those of the names without slips. */
const PARTIAL_MATCH = 4.6;

const DIGITS = /^\d+$/;
const SURAH_WORDS = 'surah|surat|sura|soorah|sorah';
const ONLY_SURAH_WORD = new RegExp(`^(?:${SURAH_WORDS})$`, 'i');
const SURAH_WORD = new RegExp(`^(?:${SURAH_WORDS})(?:\\s*[-\\s]\\s*(?=\\S)|(?=\\d))`, 'i');
const JUZ_WORDS = 'juzz|juzu|juz|sipara|para|j';
/** Only the longest word that fits: "juz" is no "j". */
const JUZ_WORD = new RegExp(`^(?=(${JUZ_WORDS}))\\1\\s*[-\\s’']?\\s*(?=\\S)`, 'i');
const JUZ = new RegExp(`^(?:${JUZ_WORDS})(?:\\s*[-\\s’']\\s*|(?=\\d))(.+)$`, 'i');
const PAGE = /^(?:p|pg|page|safhah?)\s*\.?\s*(\d{1,3})$/i;
const AYAH = /^(\d{1,3})\s*[:.\s]\s*(\d{1,3})$/;
const AYAT_AL_KURSI = /\bk[uo]rs(?:i|y|ee)$|كرسي$/i;
const NAME_AND_AYAH = /^(.*[^\d\s:.])\s*[:.\s]?\s*(\d{1,3})$/;

const withoutSurahWord = (query: string) => query.replace(SURAH_WORD, '').trim();
const withoutJuzWord = (query: string) => query.replace(JUZ_WORD, '');

/** The number itself, then those that begin with it. */
const numbersLike = (number: number, last: number) =>
  Array.from({ length: last }, (_, at) => at + 1)
    .filter((other) => `${other}`.startsWith(`${number}`))
    .sort((a, b) => Number(b === number) - Number(a === number));

const juzOfSurah = (surah: number) => juzOf(surah, 1);

const ayahGo = (surah: number, ayah: number): QuranGo[] =>
  ayah >= 1 && ayah <= (SURAHS[surah - 1]?.ayahs ?? 0) ? [{ kind: 'ayah', surah, ayah }] : [];
const pageGo = (page: number) => startGo('page', page, PAGE_STARTS);
const juzGo = (juz: number) => startGo('juz', juz, JUZ_STARTS);

function startGo(kind: 'page' | 'juz', unit: number, starts: Starts): QuranGo[] {
  const [surah, ayah] = starts[unit - 1] ?? [];
  return surah && ayah ? [{ kind, surah, ayah, [kind]: unit }] : [];
}

// Built at the first search.
let surahNamesMade: (SurahFind & { number: number })[] | undefined;
let juzNamesMade: NameKeys[] | undefined;

const surahNames = () =>
  (surahNamesMade ??= SURAHS.map(({ number, name, meaning, arabic }) => ({
    number,
    names: [name, ...(OTHER_NAMES[number] ?? [])].map(named),
    meaning: foldName(meaning),
    arabic: foldName(arabic),
  })));

const juzNames = () => (juzNamesMade ??= JUZ_NAMES.map(({ name }) => named(name)));
