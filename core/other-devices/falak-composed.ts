import type { FalakBox } from '@/core/stage/falak/camera';
import { coverScale, type FalakScreen, type Fit, onScreen } from '@/core/stage/falak/placement';
import type { FalakRender } from '@/core/stage/falak/render';

// A whole screen that shows nothing but the falak and its words.

type Point = { x: number; y: number };

/** Heights of the texts: the current prayer, the day's prayers, and the times at the ends of a prayer's arc. */
type WordSizes = { block: number; list: number; arcTimes: number };

type WordsBox =
  | { kind: 'under'; x: number; y: number; w: number; maxH: number; list: FalakBox | null }
  | { kind: 'arc'; apex: Point; begins: Point; iqamah: Point; count: Point }
  | { kind: 'wings'; left: FalakBox; right: FalakBox };

export type FalakComposition = Fit & { words: WordsBox };

const BOTTOM_MARGIN = 14;
const COLUMN_GAP = 32;
/** From this width on, the day's prayers have their own column. */
const TWO_COLUMNS = 600;
const WING_LEAST = { left: 170, right: 150 };

/** Lays out the falak over the whole screen with its texts, or returns null if they don't fit. */
export function falakComposed(
  screen: FalakScreen,
  render: FalakRender,
  stage: 'dial' | 'window',
  sizes: WordSizes,
): FalakComposition | null {
  const { width, height, insets, topBar } = screen;
  const { frame, dialBox } = render;
  const scale = coverScale(screen, render);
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
