import { useContext } from 'react';
import { Text as PlainText, type TextProps } from 'react-native';
import { useFontScale } from './font-scale';
import { enlarged, TextSize } from './text-size';

// The browser's text size leaves pixels alone, so they are enlarged here as the phone does it.
export function Text({ style, maxFontSizeMultiplier, ...text }: TextProps) {
  const scale = Math.min(
    useFontScale() * useContext(TextSize),
    maxFontSizeMultiplier || Number.POSITIVE_INFINITY,
  );
  return <PlainText style={enlarged(style, scale)} {...text} />;
}
