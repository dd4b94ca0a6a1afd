import type { SideRoom } from './layout';

/** The tabs, in the order in which the capsule shows them. */
export const PLACES = [
  { route: 'index', href: '/', title: 'tab.home', icon: 'home' },
  { route: 'quran', href: '/quran', title: 'tab.quran', icon: 'quran' },
  { route: 'masjid', href: '/masjid', title: 'tab.masjid', icon: 'masjid' },
  { route: 'qibla', href: '/qibla', title: 'tab.qibla', icon: 'qibla' },
  { route: 'settings', href: '/settings', title: 'tab.settings', icon: 'settings' },
] as const;

export type TabPlace = (typeof PLACES)[number];

export const placeOf = (route: string): TabPlace | undefined => PLACES.find((place) => place.route === route);

/** Home and qibla: a paused mini player stays hidden there. */
export const isBarePlace = (route: string) => route === 'index' || route === 'qibla';

// All lengths are measured upward from the bottom safe edge.

/** The gap below the capsule, and beside the bars when they stand side by side. */
export const CAPSULE_BOTTOM = 14;
export const CAPSULE_TAB_HEIGHT = 56;
export const CAPSULE_PAD = 5;
const CAPSULE_BORDER = 1;
const CAPSULE_CHROME = 2 * (CAPSULE_PAD + CAPSULE_BORDER);
export const CAPSULE_HEIGHT = CAPSULE_TAB_HEIGHT + CAPSULE_CHROME;
export const CAPSULE_TOP = CAPSULE_BOTTOM + CAPSULE_HEIGHT;
export const MINI_PLAYER_HEIGHT = 58;
export const MINI_PLAYER_GAP = 12;
/** What a mini player above the capsule adds to the bars. */
const MINI_PLAYER_SPACE = MINI_PLAYER_HEIGHT + MINI_PLAYER_GAP;
/** Kept free above the bars, by kind of content. */
export const BAR_MARGIN = { list: 30, home: 24, toast: 38 } as const;

const TAB_LEAST = 52;
const TAB_MOST = 72;
const ROOMY_TAB = 64;
const CENTRED_MARGINS = 24;
/** How far the system's text size may enlarge the label of a roomy tab, and of a narrow one. */
const CAPSULE_LABEL_MAX_SCALE = 1.3;
const NARROW_LABEL_MAX_SCALE = 1.1;

/** The width of one tab in a capsule centred in a region. */
export const capsuleTabWidth = (width: number, count: number = PLACES.length) =>
  Math.min(TAB_MOST, Math.max(TAB_LEAST, Math.floor((width - CENTRED_MARGINS - CAPSULE_CHROME) / count)));

export const capsuleLabelScale = (tabWidth: number) =>
  tabWidth >= ROOMY_TAB ? CAPSULE_LABEL_MAX_SCALE : NARROW_LABEL_MAX_SCALE;

/** In a low landscape window the mini player stands beside the capsule. */
export const CAPSULE_BESIDE_TAB = 58;
/** Room beside the capsule for the full mini player; the window must offer it before its insets. */
const MINI_BESIDE_MIN = 300;
/** The least room beside the capsule, after the insets. */
const MINI_BESIDE_SLIM_MIN = 220;

/** The side insets in reading direction. */
type RowEdges = { start: number; end: number };

const NO_EDGES: RowEdges = { start: 0, end: 0 };

export const rowEdges = ({ left, right }: SideRoom, rightToLeft = false): RowEdges =>
  rightToLeft ? { start: right, end: left } : { start: left, end: right };

const capsuleBesideWidth = (count: number = PLACES.length) => CAPSULE_BESIDE_TAB * count + CAPSULE_CHROME;

export const capsuleBesideStart = (edges = NO_EDGES) => edges.start + CAPSULE_BOTTOM;

/** The room that is left beside the capsule. */
export const miniBesideWidth = (width: number, edges = NO_EDGES, count: number = PLACES.length) =>
  width - edges.start - edges.end - 2 * CAPSULE_BOTTOM - capsuleBesideWidth(count) - MINI_PLAYER_GAP;

export const barsBeside = (
  compact: boolean,
  width: number,
  edges = NO_EDGES,
  count: number = PLACES.length,
) =>
  compact &&
  miniBesideWidth(width, NO_EDGES, count) >= MINI_BESIDE_MIN &&
  miniBesideWidth(width, edges, count) >= MINI_BESIDE_SLIM_MIN;

/** A slim mini player leaves out the buttons it can do without. */
export const miniBesideSlim = (width: number, edges = NO_EDGES, count: number = PLACES.length) =>
  miniBesideWidth(width, edges, count) < MINI_BESIDE_MIN;

/** Where the mini player stands beside the capsule, centred on its height. */
export const miniBesideBox = (edges = NO_EDGES, count: number = PLACES.length) => ({
  start: capsuleBesideStart(edges) + capsuleBesideWidth(count) + MINI_PLAYER_GAP,
  end: edges.end + CAPSULE_BOTTOM,
  bottom: CAPSULE_BOTTOM + (CAPSULE_HEIGHT - MINI_PLAYER_HEIGHT) / 2,
});

/** With list and reader side by side the player belongs to the reader. */
export const miniOverTabs = (miniShows: boolean, pane: unknown) => miniShows && !pane;

const barsTop = (miniOver: boolean, beside = false) =>
  CAPSULE_TOP + (miniOver && !beside ? MINI_PLAYER_SPACE : 0);

/** The room that a screen keeps free below its content. */
export const bottomRoom = (miniOver: boolean, kind: keyof typeof BAR_MARGIN = 'list', beside = false) =>
  barsTop(miniOver, beside) + BAR_MARGIN[kind];

/** The veil behind the bars reaches the middle of the capsule, or the top of a mini player. */
export const barVeilHeight = (bottomInset: number, miniOver: boolean, beside = false) =>
  bottomInset + (miniOver ? barsTop(true, beside) : CAPSULE_BOTTOM + CAPSULE_HEIGHT / 2);
