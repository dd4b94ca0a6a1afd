import type { I18n } from '@/core/text/i18n';
import type { SurahInfo } from './surahs';
import { surahRukus } from './units';

export type SurahRowView = {
  number: number;
  numberText: string;
  name: string;
  arabic: string;
  meta: string;
  hasAudio: boolean;
};

/** Surahs in a list to listen from: "The Cow · 286 ayahs · 40 rukus", and whether there is a recitation. */
export const surahRows = (
  surahs: readonly SurahInfo[],
  { t, number, count }: I18n,
  hasAudio: (surah: number) => boolean = () => true,
): SurahRowView[] =>
  surahs.map((surah) => {
    const heard = hasAudio(surah.number);
    const meta = t('quran.rowMeta', {
      meaning: surah.meaning,
      ayahs: count('ayah', surah.ayahs),
      rukus: count('ruku', surahRukus(surah.number)),
    });
    return {
      number: surah.number,
      numberText: number(surah.number),
      name: surah.name,
      arabic: surah.arabic,
      meta: heard ? meta : `${meta} · ${t('quran.textOnly')}`,
      hasAudio: heard,
    };
  });
