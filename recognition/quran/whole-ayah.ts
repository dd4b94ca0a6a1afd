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

export const FALLBACK_MAX_DISTANCE = 0.5;

/** With fewer characters after the preamble, the whole transcript is compared. */
const LEAST_REST = 3;

/** The one ayah that comes closest to all that was heard, for recitations too short to be followed. */
export function wholeAyahFallback(
  transcript: string,
  corpus: QuranCorpus,
  table: CostTable = costTable(),
  minChars: number = DEFAULT_CONFIG.searchMinChars,
  maxDistance = FALLBACK_MAX_DISTANCE,
): FallbackMatch | null {
  if (!transcript) return null;
  const { offset, basmala } = stripPreambles(transcript, table);
  const rest = transcript.slice(offset);
  if (basmala && rest.length < minChars) return { surah: 1, ayah: 1, distance: 0, how: 'basmala' };
  if (offset > 0 && !rest) return null; // only the isti'adhah, which is no ayah

  const heard = table.encode(rest.length >= LEAST_REST ? rest : transcript);
  const comparable = ({ length }: string) =>
    length <= 2.5 * heard.length + 8 && heard.length <= 2.5 * length + 8;
  let best: FallbackMatch | null = null;
  for (const { n: surah, ayahCount } of corpus.surahs)
    for (let ayah = 1; ayah <= ayahCount; ayah++) {
      const sounds = corpus.ayahPhonemes(surah, ayah);
      if (!comparable(sounds)) continue;
      const ids = table.encode(sounds);
      const distance = normalizedDistance(heard, ids, table, best?.distance ?? maxDistance);
      if (distance < (best?.distance ?? Infinity) && distance <= maxDistance)
        best = { surah, ayah, distance, how: 'whole-ayah' };
    }
  return best;
}
