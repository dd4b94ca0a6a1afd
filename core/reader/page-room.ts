import type { Size } from '@/core/geometry';
import type { PageZoom } from './page-touch';

// Lays out the pages of the mushaf in their window. In px.

/** A window that is lower than this shows one page only. */
export const SPREAD_MIN_HEIGHT = 520;
export const PAGE_RATIO = 0.7;
/** With less room than this between the bars, the page may reach down to where the slim dock would begin. */
export const PAGE_LEAST_WINDOW = 260;

/** The page within its half of a spread, or within a window that is wider than a page. */
export function pageFrame(width: number, height: number, two: boolean): { width: number; left: number } {
  if (two) return { width: width / 2, left: 0 };
  if (width <= height) return { width, left: 0 };
  const page = Math.min(width, Math.round(height * PAGE_RATIO));
  return { width: page, left: Math.round((width - page) / 2) };
}

const PHONE = { side: 4, head: 27, gap: 6, padX: 5, padY: 6, stars: 18 };
const TABLET = { side: 18, head: 34, gap: 16, padX: 22, padY: 14, stars: 24 };
const UNDER = 12;
/** The width of the frame: two lines and the gap between them. */
export const FRAME = 5;
/** The largest width of the text, as a share of its height. A wider one would have large gaps between its words. */
const TEXT_RATIO = 0.62;

export type PageBox = {
  width: number;
  height: number;
  /** Between the paper's edge and the frame. */
  left: number;
  right: number;
  headTop: number;
  headHeight: number;
  frameTop: number;
  frameBottom: number;
  padX: number;
  padY: number;
  /** The width of the border of stars that an opening page has inside its frame, or 0. */
  stars: number;
  /** The room for the text itself. */
  text: Size;
};

type Page = Size & {
  /** Free space above the head and below the frame. */
  top: number;
  bottom: number;
  tablet: boolean;
  /** One half of a spread. Its text is close to the fold. */
  half: 'left' | 'right' | null;
  /** One of the two pages with which the mushaf opens. */
  opening?: boolean;
};

/** Places the head, the frame and the text of a page. */
export function pageBox({ width, height, top, bottom, tablet, half, opening = false }: Page): PageBox {
  const { side, head, gap, ...plain } = tablet ? TABLET : PHONE;
  const stars = opening ? plain.stars : 0;
  const [padX, padY] = [plain.padX + stars, plain.padY + stars];
  const frameTop = top + head + gap;
  const frameBottom = Math.max(frameTop, height - bottom - UNDER);
  const textHeight = Math.max(0, frameBottom - frameTop - 2 * (FRAME + padY));
  const around = 2 * (FRAME + padX);
  const frameWidth = Math.max(
    0,
    Math.min(width - 2 * side, Math.round((textHeight + 2 * stars) * TEXT_RATIO) + around - 2 * stars),
  );
  const free = width - frameWidth;
  const left = half === 'right' ? side : half === 'left' ? free - side : Math.floor(free / 2);
  return {
    width,
    height,
    left,
    right: free - left,
    headTop: top,
    headHeight: head,
    frameTop,
    frameBottom,
    padX,
    padY,
    stars,
    text: { width: Math.max(0, frameWidth - around), height: textHeight },
  };
}

/** A frame that is narrower than this can't be read. */
const READABLE_WIDTH = 300;
/** As wide as a page is where it scrolls. */
const SCROLLING_WIDTH = 500;

/** Whether a page has to scroll, since a whole one would be too small to read: on a phone on its side. */
export function pageScrolls({ width, height }: Size): boolean {
  const page = pageFrame(width, height, false).width;
  const { left, right } = pageBox({ width: page, height, top: 0, bottom: 0, tablet: false, half: null });
  return page - left - right < Math.min(READABLE_WIDTH, width - 2 * PHONE.side);
}

/** The size of a page that scrolls: as high as its width asks for. The bars cover `top` and `bottom`. */
export function scrollingPaper(window: number, { top, bottom }: { top: number; bottom: number }) {
  const { side, head, gap, padX, padY } = PHONE;
  const width = Math.min(window, SCROLLING_WIDTH);
  const text = Math.ceil((width - 2 * (side + FRAME + padX)) / TEXT_RATIO);
  const height = top + head + gap + 2 * (FRAME + padY) + text + UNDER + bottom;
  return { width, height, left: Math.round((window - width) / 2) };
}

/** Where the reader's bars end and begin, from the top of the page's area. */
export type BarRoom = {
  barFoot: number;
  /** The lower edge of the banner, during a visit. */
  visitFoot?: number;
  dockTop: number;
  /** Where the dock would begin in its slim form. */
  slimTop: number;
};

/** Shrinks or moves the page so that its head and frame are between the bars. */
export function pageFit(
  { top, bottom }: { top: number; bottom: number },
  { barFoot, visitFoot, dockTop, slimTop }: BarRoom,
): Pick<PageZoom, 'k' | 'y'> {
  const whole = { k: 1, y: 0 };
  const from = Math.max(barFoot - 6, visitFoot === undefined ? 0 : visitFoot + 6);
  const dock = dockTop - 8;
  const to = dock - from < PAGE_LEAST_WINDOW ? Math.max(dock, slimTop - 8) : dock;
  if (bottom <= top || to <= from || (top >= from && bottom <= to)) return whole;
  const k = Math.min(1, (to - from) / (bottom - top));
  if (k < 1) return { k, y: from - top * k };
  return { k, y: top < from ? from - top : to - bottom };
}
