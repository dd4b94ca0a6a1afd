import { type ReactNode, useContext } from 'react';
import { Text as PlainText, type TextProps } from 'react-native';
import { useFontScale } from './font-scale';
import { plainTextOf } from './plain-text';
import { scaledTextStyle, TextSize } from './text-size';

// Enlarges the text as a phone does, since a browser's text size doesn't affect sizes in px.
export function Text({
  style,
  allowFontScaling = true,
  maxFontSizeMultiplier,
  children,
  ...text
}: TextProps) {
  const fontScale = useFontScale();
  const scale = Math.min(
    (allowFontScaling ? fontScale : 1) * useContext(TextSize),
    maxFontSizeMultiplier || Number.POSITIVE_INFINITY,
  );
  return (
    <PlainText style={scaledTextStyle(style, scale)} {...text}>
      {held(children)}
    </PlainText>
  );
}

/** Moves to the next line as a whole, and breaks only if it is longer than a line. */
const TOGETHER = { display: 'inline-block', maxWidth: '100%' } as const;

// Uses inline blocks, not special spaces, which would break the browser's search on the page.
function held(children: ReactNode) {
  const words = plainTextOf(children);
  if (words === null) return children;
  const parts = words.split(/([^ \n]*(?:\u00a0|\d–\d)[^ \n]*)/);
  return parts.length === 1
    ? words
    : parts.map((part, at) =>
        at % 2 ? (
          // biome-ignore lint/suspicious/noArrayIndexKey: the parts of one text
          <span key={at} style={TOGETHER}>
            {part.replaceAll('\u00a0', ' ')}
          </span>
        ) : (
          part
        ),
      );
}
