import { clamp } from '@/core/numbers';
import type { Place } from './layout';
import type { View } from './view';

/** How long a smooth scroll takes: the standard of Android's `OverScroller`. */
const GLIDE_MS = 250;

export const isList = ({ name }: View) => name === 'RCTScrollView';

/**
 * A scroll view (`ReactScrollView.java`). One that keeps its rows in place notes one of them before each change of the
 * screen, and afterwards moves as far as this row has (`MaintainVisibleScrollPositionHelper.kt`).
 */
export class List {
  offset = 0;
  /** The offset that the app knows: it hears of each scroll later. */
  told = 0;
  /** Whether another screen covers it. Android then takes it out of the window, and it keeps nothing in place. */
  isCovered = false;
  private seen = 0;
  private row: Place | undefined;
  private glide: { from: number; to: number; begun: number } | null = null;

  constructor(private place: Place) {}

  private get content() {
    return this.place.box.inside[0].box;
  }

  noteRow() {
    const { maintainVisibleContentPosition: kept } = this.place.view.props;
    const from = (kept as { minIndexForVisible: number } | undefined)?.minIndexForVisible;
    const rows = from === undefined || this.isCovered ? [] : this.content.inside.slice(from);
    this.row = rows.find(({ at, box }) => at[1] + box.size[1] > this.offset) ?? rows.at(-1);
  }

  /** Takes over the new layout. */
  draw(place: Place) {
    this.place = place;
    if (!this.isCovered) this.move(0); // the content may have become shorter
    const { row } = this;
    const now = row && this.content.inside.find(({ view }) => view.tag === row.view.tag);
    if (!now || now.at[1] === row.at[1]) return;
    this.glide = null;
    this.move(now.at[1] - row.at[1]);
  }

  private get most() {
    return Math.max(0, this.content.size[1] - this.place.box.size[1]);
  }

  /** How much further down it can be scrolled. */
  get rest() {
    return this.most - this.offset;
  }

  move(by: number) {
    this.offset = clamp(this.offset + by, 0, this.most);
  }

  /** A jump doesn't end a smooth scroll, which goes on to where it was meant to. */
  scrollTo(to: number, isSmooth: boolean, now: number) {
    if (isSmooth) this.glide = { from: this.offset, to, begun: now };
    else this.move(to - this.offset);
  }

  /** Goes on with a smooth scroll. Tells whether it isn't over yet. */
  glideOn(now: number): boolean {
    if (!this.glide) return false;
    const { from, to, begun } = this.glide;
    const share = Math.min(1, (now - begun) / GLIDE_MS);
    this.move(from + share * (to - from) - this.offset);
    if (share === 1) this.glide = null;
    return share < 1;
  }

  /** What the app hears of a scroll. Null if the list hasn't moved since. */
  takeScroll() {
    if (this.offset === this.seen) return null;
    this.seen = this.offset;
    return this.position();
  }

  position() {
    const [[width, height], content] = [this.place.box.size, this.content.size];
    return {
      contentOffset: { x: 0, y: this.offset },
      contentSize: { width: content[0], height: content[1] },
      layoutMeasurement: { width, height },
    };
  }
}
