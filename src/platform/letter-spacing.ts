/** Leaves centred words in the middle: the phone puts half of the space before each letter and half after it. */
export const withLetterSpacing = (letterSpacing: number) => ({ letterSpacing });
