/** The distinct pieces of two and of three letters. */
export type Ngrams = { readonly two: ReadonlySet<string>; readonly three: ReadonlySet<string> };

const pieces = (text: string, length: number) =>
  new Set(Array.from({ length: Math.max(0, text.length - length + 1) }, (_, i) => text.slice(i, i + length)));

export const ngramsOf = (text: string): Ngrams => ({ two: pieces(text, 2), three: pieces(text, 3) });

function common(one: ReadonlySet<string>, other: ReadonlySet<string>) {
  let count = 0;
  for (const piece of one) if (other.has(piece)) count++;
  return count;
}

export const overlap = (one: Ngrams, other: Ngrams) =>
  common(one.two, other.two) + 0.48 * common(one.three, other.three);
