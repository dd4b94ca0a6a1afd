/** Lower-case Latin words without accents, so that "sao paulo" finds São Paulo. */
export const fold = (text: string) =>
  plainLetters(text)
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, ' ')
    .trim();

const plainLetters = (text: string) =>
  // Most names have none, and taking them apart is most of the work.
  /[^\x20-\x7e]/.test(text) ? text.normalize('NFD').replace(/[\u0300-\u036f]/g, '') : text;
