import type { I18n } from '@/core/text/i18n';
import { pageLabel, pageStart } from './pages';
import { opensQuarter, type RukuMarkView, rukuMark, sajdahSay } from './signs';
import { SURAHS } from './surahs';
import { tajweedPlain } from './tajweed';
import type { QuranText } from './text';
import { type AyahRef, ayahNumbers, juzOf, PAGE_COUNT, pagePortions } from './units';
import { arabicNumber, bareAyah, cueTokens, cutEndMark } from './words';

// A page of the mushaf, ready to be drawn: its surahs with their bands and basmalas, and each ayah with its words, its
// number and its signs. The texts of `pageLayers` have to be loaded before.

/** The part of the settings that the text depends on. */
export type TextChoice = { readonly quran: { readonly tajweed: boolean } };

export type AyahBodyView = AyahRef & {
  /** The words, parted by single spaces, without number and signs. */
  body: string;
  /** The same words with their tajweed rules, for `tajweedWords`; null without colours. */
  tajweed: string | null;
  /** For each word of `body` its number in recitations, or 0. */
  cueTokens: number[];
  /** The number at its end. */
  mark: string;
  /** Whether the sign of a quarter is before it. */
  quarter: boolean;
  /** The text for the sign of a prostration, or "". */
  sajdah: string;
  ruku: RukuMarkView | null;
};

type PagePortionView = {
  surah: number;
  from: number;
  to: number;
  /** The name of a surah that begins here, else "". */
  band: string;
  basmala: string;
  ayahs: AyahBodyView[];
};

export type MushafPageView = {
  page: number;
  numberText: string;
  /** The surah with which the page begins. */
  header: string;
  juz: string;
  label: string;
  first: AyahRef;
  portions: PagePortionView[];
  /** The page has so little text that it is centred. */
  short: boolean;
};

const SHORT_PAGE_CHARS = 520;
const MADINAH = 'ar-madinah';
const TAJWEED = 'ar-tajweed';

export const pageLayers = ({ quran }: TextChoice): string[] =>
  quran.tajweed ? ['ar', MADINAH, TAJWEED] : ['ar', MADINAH];

/** Null if there is no such page, or its text isn't loaded. */
export function pageView(
  text: QuranText,
  page: number,
  settings: TextChoice,
  i18n: I18n,
): MushafPageView | null {
  if (!Number.isInteger(page) || page < 1 || page > PAGE_COUNT || !text.has(MADINAH)) return null;
  const basmala = madinahBasmala(text);
  const first = pageStart(page);
  const portions = pagePortions(page).map(({ surah, from, to }) => ({
    surah,
    from,
    to,
    band: from === 1 ? SURAHS[surah - 1].arabic : '',
    basmala: from === 1 && surah !== 1 && surah !== 9 ? basmala : '',
    ayahs: ayahNumbers({ from, to }).map((ayah) => ayahBody(text, surah, ayah, settings, i18n)),
  }));
  return {
    page,
    numberText: arabicNumber(page),
    header: SURAHS[first.surah - 1].arabic,
    juz: i18n.t('reader.start.juz', { n: i18n.number(juzOf(first.surah, first.ayah)) }),
    label: pageLabel(page, i18n),
    first,
    portions,
    short: charsOf(text, portions) < SHORT_PAGE_CHARS,
  };
}

export function ayahBody(
  text: QuranText,
  surah: number,
  ayah: number,
  { quran }: TextChoice,
  i18n: I18n,
): AyahBodyView {
  const { body: plain, mark } = cutEndMark(text.ayah(MADINAH, surah, ayah));
  const tajweed = (quran.tajweed && bareAyah(text.ayah(TAJWEED, surah, ayah))) || null;
  const body = tajweed === null ? bareAyah(plain) : tajweedPlain(tajweed);
  return {
    surah,
    ayah,
    body,
    tajweed,
    cueTokens: cueTokens(text.ayah('ar', surah, ayah), body),
    mark,
    quarter: opensQuarter(surah, ayah),
    sajdah: sajdahSay(surah, ayah, i18n),
    ruku: rukuMark(surah, ayah, i18n),
  };
}

/** The basmala as the Madinah mushaf writes it above its surahs. */
export const madinahBasmala = (text: QuranText) => cutEndMark(text.ayah(MADINAH, 1, 1)).body;

/**
 * The number of characters on a page: its ayahs, each with its number and the space around it, and the names of its
 * surahs.
 */
const charsOf = (text: QuranText, portions: readonly PagePortionView[]) =>
  portions.reduce((sum, { surah, band, ayahs }) => {
    const lengths = ayahs.map(({ ayah }) => {
      const { body, mark } = cutEndMark(text.ayah(MADINAH, surah, ayah));
      return body.length + mark.length + 2;
    });
    return lengths.reduce((all, length) => all + length, sum + band.length);
  }, 0);
