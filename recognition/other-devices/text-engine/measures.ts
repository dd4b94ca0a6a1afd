/** Edits between the query and, with `anywhere`, its best fitting stretch of the text, else all of it. */
function edits(query: string, text: string, anywhere: boolean) {
  const row = Array.from({ length: query.length + 1 }, (_, i) => i);
  let least = row[query.length];
  for (let j = 1; j <= text.length; j++) {
    let diagonal = row[0];
    row[0] = anywhere ? 0 : j;
    for (let i = 1; i <= query.length; i++) {
      const replaced = diagonal + (query[i - 1] === text[j - 1] ? 0 : 1);
      diagonal = row[i];
      row[i] = Math.min(replaced, row[i] + 1, row[i - 1] + 1);
    }
    least = Math.min(least, row[query.length]);
  }
  return anywhere ? least : row[query.length];
}

export const distance = (a: string, b: string) => (a === b ? 0 : edits(a, b, false));

/** From 0 to 1: how alike two texts are. */
export function ratio(a: string, b: string) {
  const length = a.length + b.length;
  return length === 0 ? 1 : (length - distance(a, b)) / length;
}

export const semiGlobalDistance = (query: string, text: string) => edits(query, text, true);

/** From 0 to 1: how well the whole query is found inside the text. */
export const fragmentScore = (query: string, text: string) =>
  query ? Math.max(0, 1 - semiGlobalDistance(query, text) / query.length) : 1;

/** How alike the shorter text is to the best stretch of its length in the longer one. */
export function partialRatio(a: string | undefined, b: string | undefined) {
  if (!a || !b) return 0;
  const [short, long] = a.length <= b.length ? [a, b] : [b, a];
  let best = 0;
  for (let at = 0; at <= long.length - short.length && best < 1; at++)
    best = Math.max(best, ratio(short, long.slice(at, at + short.length)));
  return best;
}

/** Rounds halves up. */
export const roundTo = (value: number, digits: number) =>
  Math.floor(value * 10 ** digits + 0.5) / 10 ** digits;
