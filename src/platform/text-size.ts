import { createContext } from 'react';
import { StyleSheet, type TextProps } from 'react-native';

/** Enlarges all texts inside, in addition to the phone's text size. */
export const TextSize = createContext(1);

const SCALED = ['fontSize', 'lineHeight', 'letterSpacing'] as const;

export function scaledTextStyle(style: TextProps['style'], scale: number) {
  if (scale === 1) return style;
  const flat = { ...StyleSheet.flatten(style) };
  for (const key of SCALED) if (flat[key]) flat[key] *= scale;
  return flat;
}
