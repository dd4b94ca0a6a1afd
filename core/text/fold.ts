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

/** Arabic and Urdu digits as 0 to 9. */
export const foldDigits = (text: string) =>
  text.replace(/[\u0660-\u0669\u06f0-\u06f9]/g, (digit) => String(digit.charCodeAt(0) & 15));

/** Letters of their own, which no accent comes off. */
const WHOLE: Record<string, string> = Object.fromEntries(
  Object.entries({ i: 'ı', o: 'ø', l: 'ł', d: 'đð', th: 'þ', ss: 'ß', ae: 'æ', oe: 'œ', a: 'ə' }).flatMap(
    ([plainly, letters]) => [...letters].map((letter) => [letter, plainly]),
  ),
);

const plain = (text: string) =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]+/g, '')
    .toLowerCase()
    .replace(/[ıøłđðþßæœə]/g, (letter) => WHOLE[letter]);
