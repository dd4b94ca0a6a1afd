import { foldName } from '@/core/quran/names';
import type { SurahInfo } from '@/core/quran/surahs';

/** The surahs of a list whose number, name or meaning holds what was typed, without guessing. */
export function searchSurahs(surahs: readonly SurahInfo[], typed: string): SurahInfo[] {
  const query = foldName(typed);
  if (!query) return [...surahs];
  if (/^\d+$/.test(query))
    return surahs.filter(({ number }) => number === Number(query) || `${number}`.startsWith(query));
  const score = ({ name, meaning, arabic }: SurahInfo) => {
    const folded = foldName(name);
    if (folded.startsWith(query)) return 3;
    if (folded.replace(/^(?:ash|a[lnrstdz])/, '').startsWith(query)) return 2;
    return [name, meaning, arabic].some((text) => foldName(text).includes(query)) ? 1 : 0;
  };
  return surahs
    .map((surah) => ({ surah, score: score(surah) }))
    .filter((row) => row.score > 0)
    .sort((a, b) => b.score - a.score || a.surah.number - b.surah.number)
    .map(({ surah }) => surah);
}
