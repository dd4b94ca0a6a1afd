import { type ReactNode, useContext } from 'react';
import { Text as PlainText, type TextProps } from 'react-native';
import { useFontScale } from './font-scale';
import { plainWords } from './plain-words';
import { enlarged, TextSize } from './text-size';

// The browser's text size leaves pixels alone, so they are enlarged here as the phone does it.
export function Text({ style, maxFontSizeMultiplier, children, ...text }: TextProps) {
  const scale = Math.min(
    useFontScale() * useContext(TextSize),
    maxFontSizeMultiplier || Number.POSITIVE_INFINITY,
  );
  return (
    <PlainText style={enlarged(style, scale)} {...text}>
      {held(children)}
    </PlainText>
  );
}

/** Goes to the next line as one, and breaks only where a whole line is too short for it. */
const TOGETHER = { display: 'inline-block', maxWidth: '100%' } as const;

// Boxes do here what other signs than plain spaces would: with those the page's own search finds no words.
function held(children: ReactNode) {
  const words = plainWords(children);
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
