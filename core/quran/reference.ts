import type { I18n } from '@/core/text/i18n';
import { SURAHS } from './surahs';

export type VerseRange = { surah: number; from: number; to: number };

/** The reference of verses: "Surah Al-Baqara 2:183–185". */
export function verseReference({ surah, from, to }: VerseRange, { t, number }: I18n): string {
  const last = to > from ? `–${number(to)}` : '';
  const ref = `${number(surah)}:${number(from)}${last}`;
  return t('quran.reference', { surah: SURAHS[surah - 1]?.name ?? number(surah), ref });
}
