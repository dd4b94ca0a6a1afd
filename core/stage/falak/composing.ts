import type { FalakBox } from './camera';
import type { FalakRender } from './render';

// How a whole screen is composed around a falak's picture, whatever its shape. The home places its wide pictures by
// `falakPlacement`; the other rules are for screens that show nothing else.

type Point = { x: number; y: number };
type Fit = { scale: number; left: number; top: number };

export type FalakScreen = {
  width: number;
  height: number;
  insets: { top: number; right: number; bottom: number; left: number };
  /** The height of the bar over the picture. */
  topBar: number;
};

/** Heights of the words: the prayer at hand, the day's prayers, and the times at the ends of a window's arc. */
type WordSizes = { block: number; list: number; arcTimes: number };

type WordsBox =
  | { kind: 'under'; x: number; y: number; w: number; maxH: number; list: FalakBox | null }
  | { kind: 'arc'; apex: Point; begins: Point; iqamah: Point; count: Point }
  | { kind: 'wings'; left: FalakBox; right: FalakBox };

export type FalakComposition = Fit & { words: WordsBox };

const BOTTOM_MARGIN = 14;
const COLUMN_GAP = 32;
/** From this width on the day's prayers have a column of their own. */
const TWO_COLUMNS = 600;
const WING_LEAST = { left: 170, right: 150 };

const onScreen = ({ x, y, w, h }: FalakBox, { scale, left, top }: Fit): FalakBox => ({
  x: x * scale + left,
  y: y * scale + top,
  w: w * scale,
  h: h * scale,
});
const covering = ({ width, height }: FalakScreen, { frame }: FalakRender) =>
  Math.max(width / frame.w, height / frame.h);

/** The picture over the whole screen with its words, or null where the dial or the words find no room. */
export function falakComposed(
  screen: FalakScreen,
  render: FalakRender,
  stage: 'dial' | 'window',
  sizes: WordSizes,
): FalakComposition | null {
  const { width, height, insets, topBar } = screen;
  const { frame, dialBox } = render;
  const scale = covering(screen, render);
  const highest = insets.top + topBar + 8;
  const over = frame.h * scale - height;
  const top = render.fit === 'phone' ? -Math.min(over, Math.max(0, dialBox.y * scale - highest)) : -over / 2;
  const fit = { scale, left: (width - frame.w * scale) / 2, top };

  const dial = onScreen(dialBox, fit);
  const isAside = dial.x < insets.left - 1 || dial.x + dial.w > width - insets.right + 1;
  const isOut =
    render.fit === 'phone'
      ? dial.y < highest - 1
      : dial.y < insets.top + 0.6 * topBar || dial.y + dial.h > height - insets.bottom;
  if (isAside || isOut) return null;

  const lowest = height - insets.bottom - BOTTOM_MARGIN;
  const compose = render.fit === 'phone' ? wordsUnder : stage === 'window' ? wordsOnArc : wordsInWings;
  const words = compose({ screen, render, stage, sizes, fit, dial, lowest });
  return words && { ...fit, words };
}

type Composing = {
  screen: FalakScreen;
  render: FalakRender;
  stage: 'dial' | 'window';
  sizes: WordSizes;
  fit: Fit;
  dial: FalakBox;
  lowest: number;
};

function wordsUnder({ screen, render, stage, sizes, fit, dial, lowest }: Composing): WordsBox | null {
  const { width, insets } = screen;
  const inner = width - insets.left - insets.right;
  const y = stage === 'dial' ? dial.y + dial.h + 6 : render.arc.apex * fit.scale + fit.top + 18;
  const maxH = lowest - y;
  if (sizes.block > maxH) return null;
  if (stage === 'dial' && width >= TWO_COLUMNS && sizes.list > 0) {
    if (sizes.list > maxH) return null;
    const whole = Math.min(inner - 96, 720);
    const [x, w] = [(width - whole) / 2, (whole - COLUMN_GAP) / 2];
    return { kind: 'under', x, y, w, maxH, list: { x: x + w + COLUMN_GAP, y, w, h: maxH } };
  }
  const w = Math.min(inner - 32, 760);
  return { kind: 'under', x: (width - w) / 2, y, w, maxH, list: null };
}

function wordsOnArc({ render: { arc }, sizes, fit, lowest }: Composing): WordsBox | null {
  const at = (x: number, y: number) => ({ x: x * fit.scale + fit.left, y: y * fit.scale + fit.top });
  const end = (side: -1 | 1) =>
    at(arc.cx + side * arc.r * Math.sin(arc.half), arc.cy - arc.r * Math.cos(arc.half));
  const [left, right, apex] = [end(-1), end(1), at(arc.cx, arc.apex)];
  if (left.y + 24 + sizes.arcTimes > lowest) return null;
  return {
    kind: 'arc',
    apex,
    begins: { x: left.x + 28, y: left.y + 24 },
    iqamah: { x: right.x - 28, y: right.y + 24 },
    count: { x: apex.x, y: left.y + 34 },
  };
}

function wordsInWings({ screen, render: { wings }, sizes, fit, lowest }: Composing): WordsBox | null {
  if (!wings) return null;
  const { width, insets } = screen;
  const [left, right] = [wings.left, wings.right].map((wing) => {
    const box = onScreen(wing, fit);
    return { ...box, h: lowest - box.y };
  });
  left.x = Math.max(left.x, insets.left + 16);
  right.x = Math.min(right.x, width - insets.right - 16 - right.w);
  const isNarrow = left.w < WING_LEAST.left || right.w < WING_LEAST.right;
  return isNarrow || sizes.block > left.h || sizes.list > right.h ? null : { kind: 'wings', left, right };
}

/** `fills` tells whether the picture covers the whole screen; `stage` is the room that it was given. */
type FalakPlacement = Fit & {
  fills: boolean;
  stage: FalakBox;
  text: { x: number; y: number; w: number; maxH: number; side: 'safe' | 'start' | 'bottom' };
};

const SLACK = 0.5;
const TEXT_WIDTH = { least: 240, beside: 460, under: 640 };

const inside = (box: FalakBox, area: FalakBox) =>
  box.x >= area.x - SLACK &&
  box.y >= area.y - SLACK &&
  box.x + box.w <= area.x + area.w + SLACK &&
  box.y + box.h <= area.y + area.h + SLACK;

/** Shows one part of the picture whole, with a text on it where it is empty, or beside or under it. */
export function falakPlacement(
  screen: FalakScreen & { textHeight: number },
  render: FalakRender,
  focus: FalakBox,
  safe?: FalakBox,
  margin: Point = { x: 0, y: 0 },
): FalakPlacement {
  const { width, height, insets, topBar, textHeight } = screen;
  const { frame } = render;
  const cover = covering(screen, render);
  const stage = {
    x: insets.left + 8,
    y: insets.top + topBar,
    w: width - insets.left - insets.right - 16,
    h: height - insets.top - topBar - insets.bottom - 8,
  };
  const bottom = stage.y + stage.h;

  /** Held, the picture still covers the screen. */
  const place = (area: FalakBox, scale: number, held: boolean): Fit => {
    const hold = (at: number, room: number, size: number) =>
      held ? Math.min(0, Math.max(room - size, at)) : at;
    const left = area.x + (area.w - focus.w * scale) / 2 - focus.x * scale;
    const top = area.y + (area.h - focus.h * scale) / 2 - focus.y * scale;
    return { scale, left: hold(left, width, frame.w * scale), top: hold(top, height, frame.h * scale) };
  };
  const arrange = (area: FalakBox) => {
    const w = Math.max(1, area.w - 2 * margin.x);
    const h = Math.max(1, area.h - 2 * margin.y);
    const free = { x: area.x + (area.w - w) / 2, y: area.y + (area.h - h) / 2, w, h };
    const whole = place(free, cover, true);
    if (inside(onScreen(focus, whole), free)) return { ...whole, fills: true, stage: area };
    const scale = Math.min(w / focus.w, h / focus.h);
    return { ...place(free, scale, false), fills: scale >= cover, stage: area };
  };

  if (safe) {
    const whole = place(stage, cover, true);
    const { x, y, w, h } = onScreen(safe, whole);
    const [left, top] = [Math.max(x, stage.x), Math.max(y, stage.y)];
    const room = { w: Math.min(x + w, stage.x + stage.w) - left, maxH: Math.min(y + h, bottom) - top };
    if (inside(onScreen(focus, whole), stage) && room.w >= TEXT_WIDTH.least && room.maxH >= textHeight)
      return { ...whole, fills: true, stage, text: { x: left, y: top, ...room, side: 'safe' } };
  }

  const column = Math.min(TEXT_WIDTH.beside, Math.max(TEXT_WIDTH.least, 0.32 * stage.w));
  const beside = { ...stage, x: stage.x + column + 8, w: stage.w - column - 8 };
  if (stage.w > 1.15 * stage.h && beside.w >= 220 && beside.h >= 180) {
    const y = stage.y + Math.max(0, (stage.h - textHeight) / 2);
    return { ...arrange(beside), text: { x: stage.x, y, w: column, maxH: bottom - y, side: 'start' } };
  }

  const maxH = Math.max(0, stage.h - 120, 0.4 * stage.h);
  const taken = Math.min(textHeight, maxH);
  const w = Math.min(TEXT_WIDTH.under, stage.w);
  return {
    ...arrange({ ...stage, h: stage.h - taken - 8 }),
    text: { x: stage.x + (stage.w - w) / 2, y: bottom - taken, w, maxH, side: 'bottom' },
  };
}
