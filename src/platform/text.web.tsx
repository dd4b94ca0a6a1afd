import { Text as PlainText, StyleSheet, type TextProps } from 'react-native';
import { useFontScale } from './font-scale';

const SCALED = ['fontSize', 'lineHeight', 'letterSpacing'] as const;

// The browser's text size leaves pixels alone, so they are enlarged here as the phone does it.
export function Text({ style, maxFontSizeMultiplier, ...text }: TextProps) {
  const scale = Math.min(useFontScale(), maxFontSizeMultiplier || Number.POSITIVE_INFINITY);
  return <PlainText style={enlarged(style, scale)} {...text} />;
}

export function enlarged(style: TextProps['style'], scale: number) {
  if (scale === 1) return style;
  const flat = { ...StyleSheet.flatten(style) };
  for (const key of SCALED) if (flat[key]) flat[key] *= scale;
  return flat;
}
