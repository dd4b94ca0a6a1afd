import type { ReactElement } from 'react';

/** A line of Arabic words with equal gaps. Each word is a single glyph. Ignores touches. */
export type SpacedWords = (props: {
  words: readonly string[];
  family: string;
  size: number;
  color: string;
  /** The height of the line. */
  height: number;
  left: number;
  /** Includes the gaps. */
  width: number;
  gap: number;
}) => ReactElement;
