/**
 * The spaces before a number or a dot, between a number and its noun, and before a sentence's short last word. Begins
 * with the space, so that a phone looks around it only there, not at each letter.
 */
const TIES =
  / (?:(?=[\d·])(?<![·,] )|(?<=\d )(?=of \d|\p{L}{1,8}(?!\p{L}| \d))|(?=[\w’.?!%]{1,4}$)(?<=(?:(?:^| )\S{1,2}| \S{1,10}) ))/gu;

/** Prevents line breaks within "p. 151", "349 MB", "5 of 118", and before a short last word. */
export const keepWordsTogether = (text: string) => text.replace(TIES, '\u00a0');
