import type { ReactElement } from 'react';

/** One line of Arabic words, each a single glyph, with the same gap between them. It takes no touches. */
export type SpacedWords = (props: {
  words: readonly string[];
  family: string;
  size: number;
  color: string;
  /** The height of the line. */
  height: number;
  left: number;
  /** With all gaps. */
  width: number;
  gap: number;
}) => ReactElement;
