import { SURAHS } from '@/core/quran/surahs';
import type { I18n } from '@/core/text/i18n';

export type WelcomeVerse = { arabic: string; meaning: string; reference: string };

/** The opening of a verse on the day's prayers, for those who come for the first time. */
export function welcomeView({ t, number }: I18n): WelcomeVerse {
  const verse = require('../../data/built/welcome.json') as {
    surah: number;
    ayah: number;
    arabic: string;
    meaning: string;
  };
  const { surah, ayah, arabic, meaning } = verse;
  const ref = `${number(surah)}:${number(ayah)}`;
  return {
    arabic,
    meaning: t('welcome.meaning', { meaning }),
    reference: t('quran.reference', { surah: SURAHS[surah - 1].name, ref }),
  };
}
