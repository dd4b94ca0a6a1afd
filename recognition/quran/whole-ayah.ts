import { DEFAULT_CONFIG } from '../config';
import type { QuranCorpus } from './corpus';
import { type CostTable, costTable } from './costs';
import { normalizedDistance } from './distance';
import type { AyahPlace } from './places';
import { stripPreambles } from './preambles';

export type FallbackMatch = AyahPlace & {
  readonly distance: number;
  readonly how: 'basmala' | 'whole-ayah';
};

export type AyahIds = AyahPlace & { readonly ids: Uint8Array };

export const FALLBACK_MAX_DISTANCE = 0.5;

/** With fewer characters after the preamble, the whole transcript is compared. */
const LEAST_REST = 3;

/** The sounds of every ayah as ids, in the Quran's order. */
export function allAyahs(
  { text, wordStart, ayahFirst, ayahWords }: QuranCorpus,
  table: CostTable,
): AyahIds[] {
  const ids = table.encode(text);
  return ayahFirst.flatMap((firsts, s) =>
    Array.from(firsts, (first, a) => ({
      surah: s + 1,
      ayah: a + 1,
      ids: ids.subarray(wordStart[first], wordStart[first + ayahWords[s][a]]),
    })),
  );
}

/** The one ayah that comes closest to all that was heard, for recitations too short to be followed. */
export function wholeAyahFallback(
  transcript: string,
  corpus: QuranCorpus,
  table: CostTable = costTable(),
  minChars: number = DEFAULT_CONFIG.searchMinChars,
  maxDistance = FALLBACK_MAX_DISTANCE,
): FallbackMatch | null {
  return closestAyah(transcript, allAyahs(corpus, table), table, minChars, maxDistance);
}

export function closestAyah(
  transcript: string,
  ayahs: readonly AyahIds[],
  table: CostTable,
  minChars: number,
  maxDistance: number,
): FallbackMatch | null {
  if (!transcript) return null;
  const { offset, basmala } = stripPreambles(transcript, table);
  const rest = transcript.slice(offset);
  if (basmala && rest.length < minChars) return { surah: 1, ayah: 1, distance: 0, how: 'basmala' };
  if (offset > 0 && !rest) return null; // only the isti'adhah, which is no ayah

  const heard = table.encode(rest.length >= LEAST_REST ? rest : transcript);
  const comparable = ({ length }: Uint8Array) =>
    length <= 2.5 * heard.length + 8 && heard.length <= 2.5 * length + 8;
  let best: FallbackMatch | null = null;
  for (const { surah, ayah, ids } of ayahs) {
    if (!comparable(ids)) continue;
    const distance = normalizedDistance(heard, ids, table, best?.distance ?? maxDistance);
    if (distance < (best?.distance ?? Infinity) && distance <= maxDistance)
      best = { surah, ayah, distance, how: 'whole-ayah' };
  }
  return best;
}
