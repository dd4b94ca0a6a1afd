import { TAJWEED_LAYER } from '@/core/content/built-in-texts';
import { quranLayers } from '@/core/content/list';
import type { QuranLayer } from '@/core/content/terms';
import type { Settings } from '@/core/document/document';
import {
  meaningTranslation,
  scriptLayer,
  translationInUse,
  transliterationInUse,
} from '@/core/document/layers';
import { pageLayers } from '@/core/quran/page-view';
import { BASMALA, DEFAULT_SCRIPT, SURAHS, type SurahInfo } from '@/core/quran/surahs';
import type { QuranText } from '@/core/quran/text';
import { ayahMark } from '@/core/quran/words';
import type { I18n } from '@/core/text/i18n';

// A surah read verse by verse: each ayah in the chosen script, with its transliteration and its meaning.

export type VerseAyahView = {
  ayah: number;
  /** The ornate number after texts that have none of their own. */
  mark: string;
  arabic: string;
  translit: string;
  translitDir: 'ltr' | 'rtl';
  translation: string;
  translationDir: 'ltr' | 'rtl';
};

export type SurahView = {
  surah: number;
  title: string;
  subtitle: string;
  basmala: string;
  ayahs: VerseAyahView[];
  /** "madinah", "indopak", or "" for the plain text. */
  arabicFont: string;
  credit: string;
};

/** The texts to load before a surah is read. An Arabic interface shows no translation. */
export function readingLayers(settings: Settings, i18n?: Pick<I18n, 'locale'>): string[] {
  const script = scriptLayer(settings)?.id ?? DEFAULT_SCRIPT;
  const translation = i18n && isArabic(i18n) ? 'off' : translationInUse(settings);
  return [...new Set(['ar', script, transliterationInUse(settings), translation])].filter(
    (layer) => layer !== 'off',
  );
}

/**
 * All texts that the reader needs in both modes. Includes a translation even if none is shown, since a tap can open it.
 */
export const readerLayers = (settings: Settings): string[] => [
  ...new Set([...pageLayers(settings), ...readingLayers(settings), meaningTranslation(settings)]),
];

/** Null if there is no such surah. */
export function readingView(
  text: Pick<QuranText, 'has' | 'ayah'>,
  surah: number,
  settings: Settings,
  i18n: I18n,
): SurahView | null {
  const info = SURAHS[surah - 1];
  if (!info) return null;
  const colours = settings.quran.tajweed && text.has(TAJWEED_LAYER.id) ? TAJWEED_LAYER : undefined;
  // Only the Madinah text has colours. While a script loads, the plain text is shown.
  const script = colours ? layerOf(DEFAULT_SCRIPT) : scriptLayer(settings);
  const shown = script && !text.has(script.id) && text.has('ar') ? layerOf('ar') : script;
  const translit = layerOf(transliterationInUse(settings));
  const translation = isArabic(i18n) ? undefined : layerOf(translationInUse(settings));
  const read = (layer: QuranLayer | undefined, ayah: number) =>
    layer ? text.ayah(layer.id, surah, ayah) : '';

  const ayahs = Array.from({ length: info.ayahs }, (_, at): VerseAyahView => {
    const ayah = at + 1;
    return {
      ayah,
      mark: shown?.ownMarks ? '' : ayahMark(ayah),
      arabic: read(shown, ayah),
      translit: read(translit, ayah),
      translitDir: translit?.dir ?? 'ltr',
      translation: read(translation, ayah),
      translationDir: translation?.dir ?? 'ltr',
    };
  });
  return {
    surah,
    title: i18n.t('quran.surahTitle', { surah: info.name }),
    subtitle: surahLine(info, i18n),
    basmala: surah === 1 || surah === 9 ? '' : BASMALA,
    ayahs,
    arabicFont: shown?.font ?? '',
    credit: creditLine([shown, translit, translation, colours], text, i18n),
  };
}

/** "The Cow · Surah 2 · Medinan · 286 ayahs". */
export const surahLine = ({ meaning, number, revelation, ayahs }: SurahInfo, i18n: I18n) =>
  i18n.t('quran.surahInfo', {
    meaning,
    number: i18n.number(number),
    revelation: i18n.t(revelation === 'Medinan' ? 'quran.medinan' : 'quran.meccan'),
    ayahs: i18n.count('ayah', ayahs),
  });

/** Names the source of each text that is shown. */
function creditLine(
  shown: (QuranLayer | undefined)[],
  text: Pick<QuranText, 'has'>,
  { t }: Pick<I18n, 't'>,
): string {
  const sources = shown.filter((layer) => layer && (layer.kind === 'arabic' || text.has(layer.id)));
  return t('quran.credit', { layers: sources.map((layer) => layer?.source.name).join(' · ') });
}

const layerOf = (id: string) => quranLayers().find((layer) => layer.id === id);
const isArabic = ({ locale }: Pick<I18n, 'locale'>) => locale.split('-')[0] === 'ar';
