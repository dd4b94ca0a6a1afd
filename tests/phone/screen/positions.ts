import type { Pair, Place } from './layout';
import { isWindow, type View } from './view';

const pair = (of: (axis: 0 | 1) => number): Pair => [of(0), of(1)];

export type Rect = { left: number; top: number; right: number; bottom: number };

/** Where the views of the app are. */
export class Positions {
  private readonly known = new Map<number, Place & { around?: number }>();

  constructor(
    /** How far down a scroll view is scrolled. 0 for other views. */
    private readonly scrolled: (tag: number) => number,
    /** Hears of each view that is new, or has changed. */
    private readonly changed: (place: Place, before?: Place) => void,
  ) {}

  of = (tag: number): Place | undefined => this.known.get(tag);

  /** Takes over a layout. Skips what is the same as before: there are thousands of views. */
  update(place: Place, around?: number) {
    const { view, at, box } = place;
    const before = this.known.get(view.tag);
    if (before?.at === at && before.box === box && before.around === around) return;
    this.known.set(view.tag, { ...place, around });
    if (before?.box !== box) {
      const inside = new Set(box.inside.map((each) => each.view.tag));
      for (const each of before?.box.inside ?? [])
        if (!inside.has(each.view.tag)) this.forget(each, view.tag);
      for (const each of box.inside) this.update(each, view.tag);
    }
    if (before?.box !== box || `${before.at}` !== `${at}`) this.changed(place, before);
  }

  private forget({ view, box }: Place, around: number) {
    if (this.known.get(view.tag)?.around !== around) return; // it has moved into another view
    this.known.delete(view.tag);
    for (const each of box.inside) this.forget(each, view.tag);
  }

  /** A view and those around it, up to its window. */
  path(tag: number): Place[] {
    const path: Place[] = [];
    for (let place = this.known.get(tag); place; place = this.known.get(place.around ?? 0)) {
      path.push(place);
      if (isWindow(place.view)) break;
    }
    return path;
  }

  /** Whether a view runs from right to left. */
  isRtl = (tag: number) =>
    this.path(tag).find(({ view }) => view.props.direction)?.view.props.direction === 'rtl';

  /** Where a view is on the screen. Undefined if it isn't there. */
  rectOf(tag: number): Rect | undefined {
    const path = this.path(tag);
    const toScreen = (corner: Pair) =>
      path.reduce((point, place) => {
        const { start, scale } = drawnAt(place);
        const scrolled = [0, place === path[0] ? 0 : this.scrolled(place.view.tag)];
        return pair((axis) => start[axis] + scale * (point[axis] - scrolled[axis]));
      }, corner);
    if (path.length === 0) return;
    const [[left, top], [right, bottom]] = [toScreen([0, 0]), toScreen(path[0].box.size)];
    return { left, top, right, bottom };
  }

  /**
   * Finds the view that a finger reaches, and the finger's place in it: the app is told this one, not the place in the
   * view that listens (`TouchTargetHelper.kt`). Texts take each touch, as they don't know `pointerEvents`. The screens of
   * other tabs aren't there (`ScreenContainer.kt`: `detachScreen`).
   */
  touchedAt(point: Pair, within: Place): { view: View; at: Pair } | null {
    const { view, box } = within;
    const { pointerEvents = 'auto', overflow = 'visible' } = view.name === 'RCTText' ? {} : view.props;
    if (pointerEvents === 'none' || view.props.activityState === 0) return null;
    const isInside = point.every((length, axis) => length >= 0 && length < box.size[axis]);
    if (!isInside && overflow !== 'visible') return null;
    const inside = pointerEvents === 'box-only' ? [] : [...box.inside].reverse();
    const scrolled = [0, this.scrolled(view.tag)];
    for (const each of inside.sort((one, other) => layer(other) - layer(one))) {
      const { start, scale } = drawnAt(each);
      const found = this.touchedAt(
        pair((axis) => (point[axis] + scrolled[axis] - start[axis]) / scale),
        each,
      );
      if (found) return found;
    }
    return isInside && pointerEvents !== 'box-none' ? { view, at: point } : null;
  }
}

const layer = ({ view }: Place) => Number(view.props.zIndex ?? 0);

/** Where a view is drawn in the view around it, and how much larger. It is moved and enlarged from its middle. */
function drawnAt({ view: { props }, at, box }: Place): { start: Pair; scale: number } {
  const steps = Array.isArray(props.transform) ? props.transform : [];
  const { translateX = 0, translateY = 0, scale = 1 } = Object.assign({}, ...steps);
  const by = [translateX, translateY];
  return { start: pair((axis) => at[axis] + by[axis] + ((1 - scale) * box.size[axis]) / 2), scale };
}
