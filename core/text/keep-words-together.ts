const KEPT = [
  /(?=[\d·])(?<![·,] )/u, // before a number or a dot
  /(?<=\d )(?=of \d|\p{L}{1,8}(?!\p{L}| \d(?!\d{3})))/u, // between a number and its noun, which a year may follow
  /(?=[\w’.?!%]{1,4}$)(?<=(?:(?:^| )\S{1,2}| \S{1,10}) )/u, // before a sentence's short last word
];

/** Begins with the space, so that a phone looks around it only there, not at each letter. */
const TIES = new RegExp(` (?:${KEPT.map(({ source }) => source).join('|')})`, 'gu');

/** Prevents line breaks within "p. 151", "349 MB", "5 of 118", "26 Rajab 1448", and before a short last word. */
export const keepWordsTogether = (text: string) => text.replace(TIES, '\u00a0');
