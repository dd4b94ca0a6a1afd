/**
 * A browser puts the space after each letter, also after the last one, so the first one gets one before it. Otherwise
 * centred words would be off the middle.
 */
export const withLetterSpacing = (letterSpacing: number) => ({ letterSpacing, paddingLeft: letterSpacing });
