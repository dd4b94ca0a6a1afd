import { type Ref, useContext } from 'react';
import { Text as PlainText, type TextProps } from 'react-native';
import { useFontScale } from './font-scale';
import { plainTextOf } from './plain-text';
import { scaledTextStyle, TextSize } from './text-size';

/** An invisible character that prevents a line break. */
const WORD_JOINER = '\u2060';

/**
 * Room for letters that hang out of their lines, such as the tail of a "g", which Android would cut off. Larger texts get it
 * by themselves, as Android 14 enlarges their lines less than their letters.
 */
export const TAILS = { paddingVertical: 3, marginVertical: -3 };

type Props = TextProps & { ref?: Ref<PlainText> };

/**
 * React Native's text. It follows the system's text size and `TextSize`, together up to `maxFontSizeMultiplier`, and
 * never breaks a line within "p. 151" or "255–257".
 */
export function Text({ style, allowFontScaling = true, maxFontSizeMultiplier, children, ...text }: Props) {
  const [size, fontScale] = [useContext(TextSize), useFontScale()];
  // Not left to Android, which holds only the letters to the limit: their lines would grow on and out of their boxes.
  const most = maxFontSizeMultiplier || Number.POSITIVE_INFINITY;
  const isLimited = size * (allowFontScaling ? fontScale : 1) > most;
  const isScaled = allowFontScaling && !isLimited;
  return (
    <PlainText
      style={[isScaled && fontScale > 1 && TAILS, scaledTextStyle(style, isLimited ? most : size)]}
      allowFontScaling={isScaled}
      // Android 14 enlarges small letters a little more than by its text size.
      maxFontSizeMultiplier={maxFontSizeMultiplier && most / size}
      {...text}
    >
      {plainTextOf(children)?.replace(/(?<=\d–)(?=\d)/g, WORD_JOINER) ?? children}
    </PlainText>
  );
}
