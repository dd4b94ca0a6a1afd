// Tells a phone from a tablet by the window's size, and keeps content clear of a camera island.

/** A window whose shorter side is at least this counts as a tablet. */
const TABLET_SHORT_SIDE = 700;
/** A landscape window is wide from here at any height, … */
const WIDE_WIDTH = 900;
/** … and from here when it is also tall enough. */
const TALL_WIDE_WIDTH = 840;
const TALL_WIDE_SHORT = 600;
const COMPACT_HEIGHT = 480;
/** Least side padding of a centred reading column. */
const READING_GUTTER = 16;
/** The list's share of the width when it stands beside the reader. */
const LIST_SHARE = 0.4;
/** How far down from the window's top a camera island takes room. */
const ISLAND_BAND = 160;

export type LayoutInfo = {
  kind: 'tablet' | 'phone';
  /** A landscape window with room for content side by side. */
  wide: boolean;
  /** A low window. */
  compact: boolean;
  width: number;
  height: number;
  /** The side padding that centres a column of this width. */
  readingPad: (content: number, least?: number) => number;
};

export function layoutOf(width: number, height: number): LayoutInfo {
  return {
    kind: Math.min(width, height) >= TABLET_SHORT_SIDE ? 'tablet' : 'phone',
    wide: isWide(width, height),
    compact: height < COMPACT_HEIGHT,
    width,
    height,
    readingPad: (content, least = READING_GUTTER) => Math.max(least, Math.floor((width - content) / 2)),
  };
}

const isWide = (width: number, height: number) =>
  width > height && (width >= WIDE_WIDTH || (width >= TALL_WIDE_WIDTH && height >= TALL_WIDE_SHORT));

/** The widths of list and reader side by side, or null if only one of them has room. */
export function listDetail(width: number, height: number) {
  const { kind, wide } = layoutOf(width, height);
  if (kind !== 'tablet' || !wide) return null;
  const list = Math.round(width * LIST_SHARE);
  return { list, reader: width - list };
}

export type SideRoom = { left: number; right: number };
export type IslandSide = 'left' | 'right' | null;

/** A view's horizontal extent in the window. */
export type Extent = { x: number; width: number };

/** The side on which a camera island stands. Only iOS reports one; elsewhere the insets say all. */
export function islandSide(platform: string, window: { height: number }, insets: SideRoom): IslandSide {
  if (platform !== 'ios' || window.height < COMPACT_HEIGHT) return null;
  const [left, right] = [insets.left > 0.5, insets.right > 0.5];
  if (left === right) return null;
  return left ? 'left' : 'right';
}

/** What a row of full width keeps free when its top lies at `y`. */
export function sideRoom(island: IslandSide, insets: SideRoom, y: number): SideRoom {
  if (!island) return insets;
  return { left: 0, right: 0, [island]: y < ISLAND_BAND ? insets[island] : 0 };
}

/** What a column of full height keeps free. */
export const columnRoom = (island: IslandSide, insets: SideRoom): SideRoom =>
  island ? { left: 0, right: 0 } : insets;

/** The padding that keeps a view at `y` clear of the island, less its own distance from the window's edge. */
export function islandRoom(
  island: IslandSide,
  insets: SideRoom,
  y: number,
  box: Extent | null,
  windowWidth: number,
): SideRoom {
  const room = sideRoom(island, insets, y);
  if (!box || box.width <= 0) return room;
  const beside = { left: box.x, right: windowWidth - (box.x + box.width) };
  const rest = (side: 'left' | 'right') => Math.max(0, Math.round(room[side] - Math.max(0, beside[side])));
  return { left: rest('left'), right: rest('right') };
}
