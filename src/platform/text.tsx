import { type Ref, useContext } from 'react';
import { Text as PlainText, type TextProps } from 'react-native';
import { plainTextOf } from './plain-text';
import { scaledTextStyle, TextSize } from './text-size';

/** An invisible character that prevents a line break. */
const WORD_JOINER = '\u2060';

type Props = TextProps & { ref?: Ref<PlainText> };

/**
 * React Native's text. It follows the system's text size and `TextSize`, together up to `maxFontSizeMultiplier`, and
 * never breaks a line within "p. 151" or "255–257".
 */
export function Text({ style, maxFontSizeMultiplier: most, children, ...text }: Props) {
  const size = Math.min(useContext(TextSize), most || Number.POSITIVE_INFINITY);
  return (
    <PlainText style={scaledTextStyle(style, size)} maxFontSizeMultiplier={most && most / size} {...text}>
      {plainTextOf(children)?.replace(/(?<=\d–)(?=\d)/g, WORD_JOINER) ?? children}
    </PlainText>
  );
}
