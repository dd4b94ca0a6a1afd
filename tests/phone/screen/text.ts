import { byFont, fontOf } from './fonts';
import { breakLines } from './line-breaks';
import type { View } from './view';

/** The pixels in a point. */
export const DENSITY = 3;
export const px = (points: unknown) => Math.fround(Number(points) * DENSITY);

type Props = View['props'];

/** A part of a text in one style, or a view in it. */
export type Piece = {
  words: string;
  props: Props;
  /** The size of its letters, and the space between them as a share of it. */
  size: number;
  spacing: number;
  lineHeight?: number;
  /** The size of a view. */
  room?: readonly number[];
};

export type Line = {
  /** Its first character, and the one after its last. */
  from: number;
  to: number;
  left: number;
  baseline: number;
  width: number;
  /** Whether it ends in dots. */
  isCut: boolean;
};

/** A text as Android lays it out. All lengths are in pixels. */
export type Text = { pieces: Piece[]; words: string; lines: Line[]; width: number; height: number };

/** What texts hand on to those inside (`TextAttributes.cpp`: `apply`). */
const HANDED_ON =
  /^(color|font[A-Z]\w+|text[A-Z]\w+|allowFontScaling|maxFontSizeMultiplier|letterSpacing|lineHeight)$/;

/** Reads the parts of a text or a field. */
export function piecesOf(text: View, textSize: number): Piece[] {
  const read = ({ name, props: own, children }: View, above: Props): Piece[] => {
    const handedOn = Object.entries(own).filter(([prop, value]) => HANDED_ON.test(prop) && value != null);
    const props: Props = { ...above, ...Object.fromEntries(handedOn) };
    if (/^RCT(Virtual)?Text$/.test(name)) return children.flatMap((child) => read(child, props));
    const scale = props.allowFontScaling === false ? 1 : textSize;
    const most = Number(props.maxFontSizeMultiplier) || scale;
    const size = Math.ceil(px(props.fontSize ?? 14) * Math.min(scale, Math.max(1, most)));
    const piece: Piece = { words: '', props, size, spacing: (px(props.letterSpacing ?? 0) * scale) / size };
    if (props.lineHeight != null) piece.lineHeight = Math.ceil(px(props.lineHeight) * scale); // without the limit
    if (name === 'RCTRawText') {
      const words = String(own.text);
      return [{ ...piece, words: props.textTransform === 'uppercase' ? words.toUpperCase() : words }];
    }
    if (name === 'AndroidTextInput') {
      const color = own.text ? own.color : own.placeholderTextColor;
      return [{ ...piece, words: String(own.text || own.placeholder || ' '), props: { ...props, color } }];
    }
    // React Native rounds the size of a view up, and takes it for one that grows with the phone's texts.
    const room = [own.width, own.height].map((length) => Math.ceil(px(Number(length) + 0.01)));
    return [{ ...piece, words: '\ufffc', room: room.map((length) => Math.trunc(length * textSize)) }];
  };
  return read(text, {});
}

const FEATURES: Record<string, string> = { 'lining-nums': 'lnum', 'tabular-nums': 'tnum' };
const NO_LIGATURES = ['-liga', '-clig'];

/** Measures its words, and the spaces between them. */
function measure({ words, props, spacing }: Piece) {
  const variants = (props.fontVariant ?? []) as string[];
  const features = [...variants.flatMap((name) => FEATURES[name] ?? []), ...(spacing ? NO_LIGATURES : [])];
  return byFont(words, props.fontFamily).flatMap(({ part, font }) =>
    (part.match(/\s|\S+/g) ?? []).map((word) => font.measure(word, features)),
  );
}

/** The widths of its characters. */
function widthsOf(piece: Piece): number[] {
  const { size, spacing, room } = piece;
  if (room) return [room[0]];
  return measure(piece).flatMap(({ widths }) => widths.map((width) => width && (width + spacing) * size));
}

/** How far the letters of a line reach above and below its baseline. */
export function lettersReach(pieces: Piece[], { from, to }: Line) {
  let [above, below, at] = [0, 0, 0];
  for (const piece of pieces) {
    const words = piece.words.slice(Math.max(0, from - at), Math.max(0, to - at));
    at += piece.words.length;
    for (const word of piece.room ? [] : measure({ ...piece, words })) {
      above = Math.max(above, word.above * piece.size);
      below = Math.max(below, word.below * piece.size);
    }
  }
  return { above, below };
}

/** Rounded, so that a text fits into the width that was measured for it. */
const sum = (widths: readonly number[]) =>
  Math.round(1000 * widths.reduce((all, width) => all + width, 0)) / 1000;

type Span = Pick<Line, 'from' | 'to' | 'width' | 'isCut'>;

/** Breaks a text into lines and places them (`TextLayoutManager.kt`, and `StaticLayout` of Android itself). */
export function layText(pieces: Piece[], room: number, isExact: boolean, props: Props): Text {
  const words = pieces.map((piece) => piece.words).join('');
  const widths = pieces.flatMap(widthsOf);
  const paragraphs: { from: number; text: string; own: number[] }[] = [];
  for (const text of words.split('\n')) {
    const last = paragraphs[paragraphs.length - 1];
    const from = last ? last.from + last.text.length + 1 : 0;
    paragraphs.push({ from, text, own: widths.slice(from, from + text.length) });
  }
  const longest = Math.ceil(Math.max(...paragraphs.map(({ own }) => sum(own))));
  const width = isExact ? Math.ceil(room) : Math.min(longest, Math.floor(room));
  const isBalanced = props.textBreakStrategy === 'balanced';
  const spans = paragraphs.flatMap(({ from, text, own }) => {
    const ends = sum(own) > width ? breakLines(text, own, width, pieces[0].size, isBalanced) : [text.length];
    return ends.map((end, at): Span => {
      const start = ends[at - 1] ?? 0;
      const shown = text.slice(start, end).trimEnd().length;
      return {
        from: from + start,
        to: from + end,
        width: sum(own.slice(start, start + shown)),
        isCut: false,
      };
    });
  });
  const most = Number(props.numberOfLines) || spans.length;
  if (spans.length > most) {
    spans.length = most;
    if (props.ellipsizeMode !== 'clip') spans.push(endInDots(spans.pop() as Span, pieces, widths, width));
  }
  let height = 0;
  const lines = spans.map((span, at) => {
    const [above, below] = reachOf(pieces, words, span, at === 0, at === spans.length - 1);
    const baseline = height + above;
    height = baseline + below;
    return { ...span, left: 0, baseline };
  });
  return { pieces, words, lines, width, height };
}

/** Ends a line in dots where its rest has no room. */
function endInDots({ from }: Span, pieces: Piece[], widths: number[], room: number): Span {
  let to = from;
  let width = sum(widthsOf({ ...pieces[pieces.length - 1], words: '…', room: undefined }));
  for (; to < widths.length && width + widths[to] <= room; to += 1) width += widths[to];
  return { from, to, width, isCut: true };
}

/** How far a line reaches above and below its baseline (`StaticLayout.java`: `out`, `CustomLineHeightSpan.kt`). */
function reachOf(pieces: Piece[], words: string, { from, to }: Span, isFirst: boolean, isLast: boolean) {
  let [ascent, descent, top, bottom] = [0, 0, 0, 0];
  let lineHeight: number | undefined;
  const paragraph = words.lastIndexOf('\n', from - 1) + 1;
  let at = 0;
  for (const piece of pieces) {
    const part = piece.words.slice(Math.max(0, from - at), Math.max(0, to - at));
    const isEmptyLine = from === to && at <= from && from <= at + piece.words.length;
    at += piece.words.length;
    if (at > paragraph) lineHeight ??= piece.lineHeight; // the first text of a paragraph decides for all
    if (!part && !isEmptyLine) continue;
    if (piece.room) {
      ascent = Math.max(ascent, piece.room[1]);
      continue;
    }
    const { size, props } = piece;
    for (const { font } of byFont(part, props.fontFamily)) {
      ascent = Math.max(ascent, Math.ceil(font.reach.ascent * size - 0.5)); // half a pixel goes down
      descent = Math.max(descent, Math.round(font.reach.descent * size));
    }
    const own = fontOf(props.fontFamily).reach;
    top = Math.max(top, Math.ceil(own.top * size));
    bottom = Math.max(bottom, Math.ceil(own.bottom * size));
  }
  if (lineHeight !== undefined) {
    const spare = lineHeight - ascent - descent;
    ascent += Math.ceil(spare / 2);
    descent += Math.floor(spare / 2);
    if (from === 0) top = ascent;
    if (to >= words.length) bottom = descent;
  }
  return [isFirst ? Math.max(top, ascent) : ascent, isLast ? Math.max(bottom, descent) : descent];
}

/** Android makes no letters smaller than that. */
const LEAST = 4 * DENSITY;

/**
 * Makes the letters smaller until they fit (`TextLayoutManager.kt`: `adjustSpannableFontToFit`). Each step drops a part of
 * a pixel, so that they end up to 7 % smaller than they could be.
 */
export function fitPieces(pieces: Piece[], width: number, height: number, props: Props): Piece[] {
  const most = Number(props.numberOfLines) || Number.POSITIVE_INFINITY;
  let [start, end] = [LEAST, Math.max(LEAST, ...pieces.map(({ size }) => size))];
  let before = end;
  let fitted = pieces;
  for (;;) {
    const now = Math.trunc((start + end + 1) / 2);
    const ratio = Math.fround(now / before);
    const resize = (size: number) => Math.max(Math.trunc(Math.fround(size * ratio)), LEAST);
    fitted = fitted.map((piece) => ({ ...piece, size: resize(piece.size) }));
    if (start === end) return fitted;
    const text = layText(fitted, width, true, { ...props, numberOfLines: 0 });
    const isTooLarge = text.lines.length > most || text.height > height;
    if (now > LEAST && isTooLarge) end = end - start === 1 ? start : now;
    else start = now;
    before = now;
  }
}
