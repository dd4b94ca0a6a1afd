import { alignGlobal } from '../quran/align';
import type { CostTable } from '../quran/costs';
import type { HeardChar } from '../sound/decoder';
import { SHORT_VOWELS } from '../sound/tokens';

/** Short vowels heard for others, and the weakest evidence among them. Above 0 the model preferred what it heard. */
type VowelMismatches = { readonly errors: number; readonly margin: number };

const vowelOf = (ch: string) => (SHORT_VOWELS as readonly string[]).indexOf(ch);

/** Compares the short vowels of a word, whose characters begin at `from`. Its last vowel may be any: reciters stop. */
export function vowelMismatches(
  heard: readonly HeardChar[],
  from: number,
  heardText: string,
  expectedText: string,
  table: CostTable,
): VowelMismatches {
  if (!heardText || !expectedText || heardText === expectedText) return { errors: 0, margin: 0 };
  const expected = table.encode(expectedText);
  const places = alignGlobal(table.encode(heardText), expected, 0, expected.length, table);
  const evidence: number[] = [];
  places.forEach((place, i) => {
    const [said, wanted] = [vowelOf(heardText[i]), vowelOf(expectedText[place] ?? '')];
    if (said < 0 || wanted < 0 || said === wanted || place === expectedText.length - 1) return;
    const { vowels, margin } = heard[from + i];
    evidence.push(vowels ? vowels[said] - vowels[wanted] : margin);
  });
  return { errors: evidence.length, margin: evidence.length ? Math.min(...evidence) : 0 };
}
