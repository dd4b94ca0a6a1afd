import { type ComponentRef, memo, useMemo, useRef, useState } from 'react';
import { Pressable, processColor, StyleSheet, type View } from 'react-native';
import { type FlowSign, flowSpec } from '@/core/reader/flow-spec';
import { arabicText } from '@/src/platform/arabic-text';
import type { FlowMeasure } from '@/src/platform/arabic-text.types';
import { TAJWEED_COLORS } from '@/src/quran/inks';
import { color } from '@/src/ui/theme';
import type { FlowProps, Sign } from './ArabicFlow';
import { useHighlightedLine } from './use-highlighted-line';

/** The width of the last ayah. All are equally wide, so the next one can be measured before it is drawn. */
let widthBefore = 0;
/** Signs are small: a press beside one counts. */
const SIGN_SPARE = 10;

/** The words of one ayah, drawn by the phone's own text view where there is one. */
export const NativeFlow = memo((props: FlowProps) => {
  const { words, word, style, lead, tail, onPress, onLongPress, onLit } = props;
  const [width, setWidth] = useState(widthBefore);
  const [drawn, setDrawn] = useState({ width: 0, height: 0 });
  const box = useRef<ComponentRef<typeof View>>(null);

  const spec = useMemo(() => {
    const { fontFamily = '', fontSize = 0, lineHeight = 0 } = style;
    const base = { family: fontFamily, size: fontSize, lineHeight, color: argb(style.color) };
    const colorOf = (group: keyof typeof TAJWEED_COLORS) => argb(TAJWEED_COLORS[group]);
    const signs = [...lead, ...tail].map(signOf);
    const around = { lead: signs.slice(0, lead.length), tail: signs.slice(lead.length) };
    return width > 0 ? flowSpec({ words, ...around, ...base, width, colorOf }) : null;
  }, [words, style, lead, tail, width]);
  const measured = useMemo(() => (spec && arabicText ? arabicText.measure(spec) : null), [spec]);

  const at = word > 0 ? words.findIndex(({ cue }) => cue === word) : -1;
  useHighlightedLine(box, measured?.wordLines?.[at] ?? -1, measured?.lines ?? 1, onLit);
  const lit = useMemo(
    () => (spec && at >= 0 ? [...spec.words.slice(2 * at, 2 * at + 2), argb(color.aqua)] : []),
    [spec, at],
  );
  if (!arabicText) return null;

  const height = measured?.height ?? 0;
  return (
    <Pressable
      ref={box}
      aria-label={words.map(({ text }) => text).join(' ')}
      onLayout={({ nativeEvent: { layout } }) => {
        widthBefore = layout.width;
        setWidth(layout.width);
      }}
      onPress={({ nativeEvent }) => {
        const id = measured && signAt(measured, nativeEvent.locationX, nativeEvent.locationY);
        const sign = id !== null && [...lead, ...tail][id];
        if (sign) sign.onPress?.();
        else onPress();
      }}
      onLongPress={onLongPress}
      style={{ height: Math.abs(drawn.width - width) < 0.5 ? Math.max(height, drawn.height) : height }}
    >
      {spec && (
        <arabicText.View
          pointerEvents="none"
          spec={spec}
          lit={lit}
          onDrawn={({ nativeEvent }) => setDrawn(nativeEvent)}
          style={StyleSheet.absoluteFill}
        />
      )}
    </Pressable>
  );
});

const argb = (text: Parameters<typeof processColor>[0]) => Number(processColor(text) ?? 0);

const signOf = ({ text, style, onPress }: Sign, at: number): FlowSign => ({
  text: text.trim(),
  color: argb(style.color),
  family: style.fontFamily,
  ...(onPress && { id: at }),
});

function signAt({ signRects = [] }: FlowMeasure, x: number, y: number): number | null {
  for (let at = 0; at < signRects.length; at += 5) {
    const [id, left, top, width, height] = signRects.slice(at, at + 5);
    const beside = x >= left - SIGN_SPARE && x <= left + width + SIGN_SPARE;
    if (beside && y >= top && y <= top + height) return id;
  }
  return null;
}
