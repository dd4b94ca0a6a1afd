import type { Config } from '../config';
import type { Tracker } from '../following/tracker';
import { alignSemiGlobal } from '../quran/align';
import type { CostTable } from '../quran/costs';
import type { AyahPlace } from '../quran/places';
import type { ExpectedWindow } from './events';

/**
 * The ayah that the reciter left out inside the expected passage. The tracker goes on from one ayah into the next;
 * when what was heard since fits the ayah after that one much better, the one between was skipped.
 */
export function skippedAyah(
  tracker: Tracker,
  window: ExpectedWindow,
  table: CostTable,
  { skipMinChars, skipMaxDistance, skipMargin, skipMaxHead }: Config,
): AyahPlace | null {
  const { corpus, trail, heard, surah } = tracker;
  if (skipMinChars <= 0 || surah !== window.surah || heard.length < skipMinChars) return null;
  const ayahAt = (entry: number) => tracker.ayahAtStart[tracker.wordOfCell(trail[entry])];
  const ayah = ayahAt(trail.length - 1);
  const inside = corpus.wordAyah[window.firstWord] < ayah && ayah < corpus.wordAyah[window.endWord - 1];
  if (!inside) return null;

  let entered = trail.length - 1;
  while (entered > 0 && ayahAt(entered - 1) === ayah) entered--;
  const cameFromBefore = entered > 0 && ayahAt(entered - 1) === ayah - 1;
  if (!cameFromBefore || heard.length - entered < skipMinChars) return null;

  const run = Uint8Array.from(heard.slice(entered), ({ ch }) => table.id(ch));
  const matchWith = (candidate: number) => {
    const sounds = table.encode(corpus.ayahPhonemes(surah, candidate));
    return alignSemiGlobal(run, sounds, 0, sounds.length, table);
  };
  // Mostly the next ayah doesn't fit. That saves the second comparison, which is slow in a long ayah.
  const next = matchWith(ayah + 1);
  if (next.distance > skipMaxDistance || next.queryStart > skipMaxHead * run.length) return null;
  return matchWith(ayah).distance - next.distance >= skipMargin ? { surah, ayah } : null;
}
