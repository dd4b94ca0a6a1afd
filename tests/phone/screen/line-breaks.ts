import { LineBreaker } from 'css-line-break';

/** A place where a line may end: the width of the text up to it without the last spaces, and with them. */
type Candidate = { at: number; width: number; next: number; penalty: number };

const OVERFULL = 1e12;
/** For a break within a word. */
const DESPERATE = 1e10;

/**
 * Breaks a paragraph where all its lines together come out best, as Android does (`OptimalLineBreaker.cpp`). Returns the
 * ends of the lines. `widths` are those of the characters, `size` is that of the letters.
 */
export function breakLines(text: string, widths: number[], room: number, size: number, isBalanced: boolean) {
  const all = candidatesIn(text, widths, room);
  const best = [{ score: 0, from: 0 }];
  let first = 0;
  for (let end = 1; end < all.length; end += 1) {
    const isFree = end === all.length - 1 && !isBalanced; // the last line may be short
    let found = { score: Number.MAX_VALUE, from: 0 };
    for (let from = first; from < end; from += 1) {
      const spare = room - (all[end].width - all[from].next);
      const score = best[from].score + (spare < 0 ? OVERFULL : isFree ? 0 : spare * spare);
      if (spare < 0) first = from + 1;
      if (score <= found.score) found = { score, from };
    }
    best.push({ ...found, score: found.score + all[end].penalty + room * size });
  }
  const ends: number[] = [];
  for (let end = all.length - 1; end > 0; end = best[end].from) ends.unshift(all[end].at);
  return ends;
}

function candidatesIn(text: string, widths: number[], room: number): Candidate[] {
  const found: Candidate[] = [{ at: 0, width: 0, next: 0, penalty: 0 }];
  const words = LineBreaker(text);
  let [at, width, next] = [0, 0, 0];
  for (let word = words.next(); !word.done; word = words.next()) {
    const letters = word.value.slice();
    const own = widths.slice(at, at + letters.trimEnd().length);
    const isTooLong = own.reduce((all, each) => all + each, 0) > room;
    for (const [index, letter] of letters.split('').entries()) {
      if (isTooLong && index > 0 && widths[at] > 0) found.push({ at, width: next, next, penalty: DESPERATE });
      next += widths[at];
      at += 1;
      if (!/[ \u2000-\u200a\u3000]/.test(letter)) width = next;
    }
    found.push({ at, width, next, penalty: 0 });
  }
  return found;
}
