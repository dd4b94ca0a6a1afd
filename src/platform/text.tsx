import { type Ref, useContext } from 'react';
import { Text as PlainText, type TextProps } from 'react-native';
import { enlarged, TextSize } from './text-size';

/** React Native's text, which grows with the system's text size and with `TextSize`. */
export function Text({ style, ...text }: TextProps & { ref?: Ref<PlainText> }) {
  return <PlainText style={enlarged(style, useContext(TextSize))} {...text} />;
}
