/** Lower-case Latin words without accents, so that "sao paulo" finds São Paulo. */
export const fold = (text: string) =>
  PLAIN_WORDS.test(text)
    ? text.toLowerCase()
    : plain(text)
        .replace(/[^a-z0-9]+/g, ' ')
        .trim();

/** Most names are such words, which are folded much faster. */
const PLAIN_WORDS = /^[a-zA-Z0-9]+( [a-zA-Z0-9]+)*$/;

/** As `fold` for many texts, much faster. Leaves the spaces as they are. */
export function foldAll(texts: readonly string[]): string[] {
  const folded = plain(texts.join('\n'))
    .replace(/[^a-z0-9 \n]+/g, ' ')
    .split('\n');
  return folded.length === texts.length ? folded : texts.map(fold); // a text has several lines
}

/** Turns Arabic and Urdu digits into 0 to 9. */
export const foldDigits = (text: string) =>
  text.replace(/[\u0660-\u0669\u06f0-\u06f9]/g, (digit) => String(digit.charCodeAt(0) & 15));

/** Letters that don't lose their accent by normalising. */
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
