import { mushafTokens } from '@/core/quran/align';
import { type PlainVerse, scriptVerse } from '@/core/quran/script-verse';
import type { QuranText } from '@/core/quran/text';

// The Madinah mushaf's words for those of the plain text.

export function mushafAyahTokens(text: QuranText, surah: number, ayah: number): string[] | null {
  const madinah = text.ayah('ar-madinah', surah, ayah);
  return text.has('ar') && madinah ? mushafTokens(text.ayah('ar', surah, ayah), madinah) : null;
}

export const mushafVerse = (text: QuranText, verse: PlainVerse) => scriptVerse(text, verse, 'madinah');
