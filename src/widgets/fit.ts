type Room = {
  width: number;
  height: number;
  /** The mean width of a letter and the height of a line, in sizes of the text. */
  letter: number;
  line: number;
  maxSize: number;
  minSize: number;
};

/** The largest size in which a text fits into its room, or null if it doesn't fit at all. */
export function largestFit(text: string, { width, height, letter, line, maxSize, minSize }: Room) {
  // Marks over and under the letters take no width.
  const letters = text.replace(/\p{Mn}/gu, '').length;
  for (let size = maxSize; size >= minSize; size -= 1) {
    // A line breaks between words, so it is never quite full.
    const lines = Math.ceil((letters * size * letter) / (width * 0.92));
    const lineHeight = Math.round(size * line);
    if (lines * lineHeight <= height) return { size, line: lineHeight, height: lines * lineHeight };
  }
  return null;
}
