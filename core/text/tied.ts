/** A space before a number or a dot, between a number and what it counts, and before a sentence's short last word. */
const TIES =
  / (?=[\d·])(?<![·,] )|(?<=\d) (?=of \d|\p{L}{1,8}(?!\p{L}| \d))|(?<=(?:^| )\S{1,2}| \S{1,10}) (?=[\w’.?!%]{1,4}$)/gu;

/** Keeps what reads as one on one line: "p. 151", "349 MB", "5 of 118", and "in use" at the end. */
export const tied = (text: string) => text.replace(TIES, '\u00a0');
