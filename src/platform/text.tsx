import { type Ref, useContext } from 'react';
import { Text as PlainText, type TextProps } from 'react-native';
import { enlarged, TextSize } from './text-size';

/** React Native's text, which grows with the system's text size and with `TextSize`, together at most as it says. */
export function Text({ style, maxFontSizeMultiplier: most, ...text }: TextProps & { ref?: Ref<PlainText> }) {
  const size = Math.min(useContext(TextSize), most || Number.POSITIVE_INFINITY);
  return <PlainText style={enlarged(style, size)} maxFontSizeMultiplier={most && most / size} {...text} />;
}
