import type { Point } from '@/core/geometry';
import type { FalakBox } from './camera';
import type { FalakRender } from './render';

// How a wide picture of the falak is laid out on a screen of any shape.

export type Fit = { scale: number; left: number; top: number };

export type FalakScreen = {
  width: number;
  height: number;
  insets: { top: number; right: number; bottom: number; left: number };
  /** The height of the bar over the picture. */
  topBar: number;
};

export const onScreen = ({ x, y, w, h }: FalakBox, { scale, left, top }: Fit): FalakBox => ({
  x: x * scale + left,
  y: y * scale + top,
  w: w * scale,
  h: h * scale,
});

/** The smallest scale at which the picture covers a screen. */
export const coverScale = ({ width, height }: FalakScreen, { frame }: FalakRender) =>
  Math.max(width / frame.w, height / frame.h);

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
  const cover = coverScale(screen, render);
  const stage = {
    x: insets.left + 8,
    y: insets.top + topBar,
    w: width - insets.left - insets.right - 16,
    h: height - insets.top - topBar - insets.bottom - 8,
  };
  const bottom = stage.y + stage.h;

  /** Centres the focus in an area. `keepsCovered` moves the picture no farther than it covers the screen. */
  const place = (area: FalakBox, scale: number, keepsCovered: boolean): Fit => {
    const hold = (at: number, room: number, size: number) =>
      keepsCovered ? Math.min(0, Math.max(room - size, at)) : at;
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
