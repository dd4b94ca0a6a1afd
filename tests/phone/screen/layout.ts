import { type Axis, lengthIn, type Pair, pair, styleOf } from './style';
import { breakLines } from './text-size';
import type { View } from './view';

export const WINDOW: Pair = [390, 844];
/** The height of the system's bars, above and below. */
export const BAR = 24;
/** Whether a view has a window of its own. */
export const isWindow = ({ name }: View) => name === 'RCTModalHostView';

/** A view's size, and the places of the views inside, from its top left corner, or the lines of its text. */
export type Box = { size: Pair; inside: Place[]; lines?: string[] };
export type Place = { view: View; at: Pair; box: Box };

/** What a view has to fill, by axis. Undefined where its own size counts. */
type Given = Pair<number | undefined>;

const done = new WeakMap<View, Map<string, Box>>();

/**
 * Lays a view out by the rules of React Native's flexbox (`yoga/algorithm/CalculateLayout.cpp`), as far as the app's
 * screens need them. `room` is what it may take at most. A view never changes, so its layout is kept.
 */
export function layOut(view: View, room: Pair, given: Given = [undefined, undefined]): Box {
  const boxes = done.get(view) ?? new Map<string, Box>();
  const key = `${room} ${given}`;
  const box = boxes.get(key) ?? measure(view, room, given);
  done.set(view, boxes.set(key, box));
  return box;
}

function measure(view: View, room: Pair, given: Given): Box {
  const { padding, size, least, most } = styleOf(view);
  const around = pair((axis) => padding[axis][0] + padding[axis][1]);
  const limit = (axis: Axis, length: number) => {
    const highest = lengthIn(room[axis], most[axis]) ?? length;
    return Math.max(Math.min(length, highest), lengthIn(room[axis], least[axis]) ?? 0, around[axis]);
  };
  const own: Given = pair((axis) => {
    const length = given[axis] ?? lengthIn(room[axis], size[axis]);
    return length === undefined ? length : limit(axis, length);
  });
  const inner = pair((axis) => (own[axis] ?? limit(axis, room[axis])) - around[axis]);
  const fit = (axis: Axis, length: number) =>
    (own[axis] ?? limit(axis, length + around[axis])) - around[axis];

  if (view.name === 'RCTText' || view.name === 'AndroidTextInput') {
    const text = breakLines(view, inner[0]);
    return { size: pair((axis) => fit(axis, text.size[axis]) + around[axis]), inside: [], lines: text.lines };
  }
  const { content, inside } = lineUp(view, own, inner, fit);
  const whole = pair((axis) => fit(axis, content[axis]) + around[axis]);
  for (const { at } of inside) {
    at[0] += padding[0][0];
    at[1] += padding[1][0];
  }
  const placed = new Map([...inside, ...placeFreely(view, whole)].map((place) => [place.view, place]));
  return { size: whole, inside: view.children.flatMap((child) => placed.get(child) ?? []) };
}

/** Places the views that follow each other along the main axis. `fit` gives the length inside for that of the content. */
function lineUp(view: View, own: Given, inner: Pair, fit: (axis: Axis, length: number) => number) {
  const { main, scrolls, gap, justify, align } = styleOf(view);
  const cross = (1 - main) as Axis;
  const items = view.children.filter(isInFlow).map((child) => {
    const style = styleOf(child);
    const margins = pair((axis) => style.margin[axis][0] + style.margin[axis][1]);
    const room = pair((axis) => inner[axis] - margins[axis]);
    if (scrolls) room[main] = Number.POSITIVE_INFINITY;
    const alignment = style.alignSelf ?? align;
    const fills = alignment === 'stretch' && style.size[cross] === undefined;
    const breadth = fills && own[cross] !== undefined ? room[cross] : undefined;
    const lay = (length?: number, across = breadth) =>
      layOut(child, room, main ? [across, length] : [length, across]);
    const basis = scrolls ? undefined : lengthIn(room[main], style.basis);
    const length = basis ?? lay().size[main];
    return { child, style, margins, alignment, fills, lay, basis, length };
  });
  const gaps = gap[main] * Math.max(0, items.length - 1);
  const taken = gaps + sum(items, ({ length, margins }) => length + margins[main]);
  const whole = scrolls ? Math.max(taken, fit(main, taken)) : fit(main, taken);

  // What is left goes to the views that grow, and what is missing is taken from those that shrink.
  const weightOf = ({ style, length }: (typeof items)[number]) =>
    whole > taken ? style.grow : style.shrink * length;
  const unit = (whole - taken) / (sum(items, weightOf) || 1);
  const laid = items.map((item) => {
    const change = unit * weightOf(item);
    return { ...item, box: item.lay(item.basis === undefined && !change ? undefined : item.length + change) };
  });

  const high = Math.max(0, ...laid.map(({ box, margins }) => box.size[cross] + margins[cross]));
  const spare = whole - gaps - sum(laid, ({ box, margins }) => box.size[main] + margins[main]);
  const between = gap[main] + (justify === 'space-between' ? spare / Math.max(1, items.length - 1) : 0);
  let next = shift(justify, spare);
  const inside = laid.map(({ child, style, margins, alignment, fills, lay, box }): Place => {
    const across = fit(cross, high) - margins[cross];
    const filled = fills && box.size[cross] !== across ? lay(box.size[main], across) : box;
    const start = next;
    next += filled.size[main] + margins[main] + between;
    const at = (axis: Axis) => (axis === main ? start : shift(alignment, across - filled.size[cross]));
    return { view: child, at: pair((axis) => style.margin[axis][0] + at(axis)), box: filled };
  });
  return { content: pair((axis) => (axis === main ? taken : high)), inside };
}

/** Places the views that lie over the others. */
function placeFreely(view: View, size: Pair): Place[] {
  const { main, justify, align } = styleOf(view);
  return view.children.filter(isFree).map((child) => {
    if (isWindow(child)) return { view: child, at: [0, 0], box: layOut(child, WINDOW, WINDOW) };
    const style = styleOf(child);
    const edges = pair((axis) => style.edges[axis].map((edge) => lengthIn(size[axis], edge)));
    const given: Given = pair((axis) => {
      const [start, end] = edges[axis];
      const fills = style.size[axis] === undefined && start !== undefined && end !== undefined;
      return fills ? size[axis] - start - end : undefined;
    });
    const box = layOut(child, size, given);
    const at = pair((axis) => {
      const [start, end] = edges[axis];
      const free = size[axis] - box.size[axis];
      return start ?? (end === undefined ? shift(axis === main ? justify : align, free) : free - end);
    });
    return { view: child, at, box };
  });
}

const isInFlow = (view: View) => styleOf(view).position === 'flow';
const isFree = (view: View) => styleOf(view).position === 'free';

/** How far an alignment moves what has some spare room. */
const shift = (alignment: unknown, spare: number) =>
  alignment === 'center' ? spare / 2 : alignment === 'flex-end' ? spare : 0;

const sum = <Each>(all: readonly Each[], lengthOf: (each: Each) => number) =>
  all.reduce((total, each) => total + lengthOf(each), 0);
