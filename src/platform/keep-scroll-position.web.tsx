import { Component, createRef } from 'react';
import type { KeepScrollPositionProps } from './keep-scroll-position.types';

type Seen = { row: Element; top: number };

/** Scrolls by as much as the row has moved. */
export class KeepScrollPosition extends Component<KeepScrollPositionProps> {
  box = createRef<HTMLDivElement>();

  // Measures here, because hooks can't run between rendering and the change of the page.
  getSnapshotBeforeUpdate({ row: at }: KeepScrollPositionProps): Seen | null {
    const row = this.box.current?.children[at];
    return row ? { row, top: row.getBoundingClientRect().top } : null;
  }

  componentDidUpdate(_: unknown, __: unknown, seen: Seen | null) {
    if (!seen?.row.isConnected) return;
    const moved = seen.row.getBoundingClientRect().top - seen.top;
    if (moved) scrollerOf(seen.row).scrollTop += moved;
  }

  render() {
    return <div ref={this.box}>{this.props.children}</div>;
  }
}

function scrollerOf(node: Element): Element {
  const parent = node.parentElement ?? document.documentElement;
  return /auto|scroll/.test(getComputedStyle(parent).overflowY) ? parent : scrollerOf(parent);
}
