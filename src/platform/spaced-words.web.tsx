import type { SpacedWords as Type } from './spaced-words.types';

// The browser spreads the words over the width by itself if its own spaces take no room. So a line is one text, not a
// dozen elements.
export const EvenlySpacedWords = (({ words, family, size, color, height, left, width, gap }) => (
  <div
    aria-hidden
    dir="rtl"
    style={{
      position: 'absolute',
      top: 0,
      left,
      width,
      height,
      lineHeight: `${height}px`,
      fontFamily: `"${family}"`,
      fontSize: size,
      color,
      whiteSpace: 'nowrap',
      textAlignLast: gap ? 'justify' : 'center',
      wordSpacing: '-0.5em',
      pointerEvents: 'none',
    }}
  >
    {words.join(gap ? ' ' : '')}
  </div>
)) satisfies Type;
