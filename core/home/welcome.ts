import { verseReference } from '@/core/quran/reference';
import type { I18n } from '@/core/text/i18n';

type WelcomeVerse = { arabic: string; meaning: string; reference: string };

/** The beginning of a verse on the daily prayers, for the first screen that a new user sees. */
export function welcomeView(i18n: I18n): WelcomeVerse {
  const verse = require('../../data/built/welcome.json') as {
    surah: number;
    ayah: number;
    arabic: string;
    meaning: string;
  };
  const { surah, ayah, arabic, meaning } = verse;
  return {
    arabic,
    meaning: i18n.t('welcome.meaning', { meaning }),
    reference: verseReference({ surah, from: ayah, to: ayah }, i18n),
  };
}
