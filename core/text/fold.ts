/** Lower-case Latin words without accents, so that "sao paulo" finds São Paulo. */
export const fold = (text: string) =>
  plain(text)
    .replace(/[^a-z0-9]+/g, ' ')
    .trim();

/** Many texts at once, in a fraction of the time. Their words are the same, but blanks stay as they come. */
export function foldAll(texts: readonly string[]): string[] {
  const folded = plain(texts.join('\n'))
    .replace(/[^a-z0-9 \n]+/g, ' ')
    .split('\n');
  return folded.length === texts.length ? folded : texts.map(fold); // one of them has lines of its own
}

const plain = (text: string) =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]+/g, '')
    .toLowerCase();
