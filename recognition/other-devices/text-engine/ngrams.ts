/** The distinct pieces of two and of three letters. */
export type Ngrams = { readonly two: ReadonlySet<string>; readonly three: ReadonlySet<string> };

/**
 * Texts shorter than a piece give an empty set, as the length is held at 0.
 */
const jointNgrams = (text: string, length: number) =>
  new Set(Array.from({ length: Math.max(0, text.length - length + 1) }, (_, i) => text.slice(i, i + length)));

export const ngramsOf = (text: string): Ngrams => ({
  two: jointNgrams(text, 2),
  three: jointNgrams(text, 3),
});

function intersectionSize(one: ReadonlySet<string>, other: ReadonlySet<string>) {
  let count = 0;
  for (const piece of one) if (other.has(piece)) count++;
  return count;
}

/**
 * Five shared pairs and three shared triples give 5 + 0.48 * 3 = 6.44. The sum is not normalised,
 * so it ranks texts against one query.
 */
export const overlap = (one: Ngrams, other: Ngrams) =>
  intersectionSize(one.two, other.two) + 0.48 * intersectionSize(one.three, other.three);
