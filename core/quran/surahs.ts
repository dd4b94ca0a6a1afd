export type SurahInfo = {
  number: number;
  name: string;
  arabic: string;
  meaning: string;
  revelation: 'Meccan' | 'Medinan';
  ayahs: number;
};

/** The 114 surahs in order: surah n is row n - 1. */
export const SURAHS: readonly SurahInfo[] = require('../../data/built/surahs.json');

/** The basmala as in 1:1 of the plain Uthmani text. */
export const BASMALA = 'بِسْمِ ٱللَّهِ ٱلرَّحْمَٰنِ ٱلرَّحِيمِ';

/** The script for users who haven't chosen one. */
export const DEFAULT_SCRIPT = 'ar-madinah';
