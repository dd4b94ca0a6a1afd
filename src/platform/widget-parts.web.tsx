import type { CSSProperties } from 'react';
import type { WidgetParts } from './widget-parts.types';

// A browser has no home screen. Plain elements let developers look at a widget there.

const SIZES = { match_parent: '100%', wrap_content: 'auto' } as const;
type Size = keyof typeof SIZES | number | undefined;
const sizeOf = (size: Size) => (typeof size === 'string' ? SIZES[size] : size);

const css = ({ width, height, flex, flexGap, paddingHorizontal, paddingVertical, ...style }: Style) =>
  ({
    boxSizing: 'border-box',
    ...style,
    width: sizeOf(width),
    height: sizeOf(height),
    ...(flex && { flex: `${flex} 1 0px`, minWidth: 0, minHeight: 0 }),
    gap: flexGap,
    paddingInline: paddingHorizontal,
    paddingBlock: paddingVertical,
    borderStyle: style.borderWidth ? 'solid' : undefined,
  }) as CSSProperties;

type Style = Record<string, unknown> & { width?: Size; height?: Size; flex?: number; borderWidth?: number };

export const { Box, Words, Drawing } = {
  Box: ({ style = {}, children }) => (
    <div
      style={{ display: 'flex', flexDirection: 'column', alignItems: 'flex-start', ...css(style as Style) }}
    >
      {children}
    </div>
  ),
  Words: ({ text, style: { lineHeight, ...style }, maxLines }) => (
    <span
      dir="auto"
      style={{
        ...css(style as Style),
        lineHeight: lineHeight ? `${lineHeight}px` : 'normal',
        whiteSpace: maxLines === 1 ? 'nowrap' : 'pre-line',
      }}
    >
      {text}
    </span>
  ),
  // biome-ignore lint/security/noDangerouslySetInnerHtml: the app's own drawings
  Drawing: ({ svg, style }) => <div style={style} dangerouslySetInnerHTML={{ __html: svg }} />,
} satisfies WidgetParts;
