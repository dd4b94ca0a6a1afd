import { useCallback, useEffect, useRef, useState } from 'react';
import { clamp } from '@/core/numbers';
import type { Anchor } from '@/core/reader/state';

const FIRST_ROWS = 6;
const STEP = 6;
const STEP_MS = 60;
const QUIET_MS = 220;
/** Longer than an ayah is held until its sheet opens. */
const PAUSE_MS = 700;

export type Rows = ReturnType<typeof useRows>;

/** Rows that were added together. They stay together, so that adding others doesn't draw them again. */
export type RowGroup = { from: number; to: number };

/**
 * The ayahs that the list draws. Starts with a few, from the opened ayah on, and grows in both directions. `isShown`
 * tells whether no other screen covers the list: Android wouldn't keep its text in place then.
 */
export function useRows(anchor: Anchor, count: number, isShown: () => boolean) {
  const [list, setList] = useState(() => ({ n: anchor.n, epoch: 0, groups: startAt(anchor.ayah, count) }));
  const { n, epoch, groups } = list;
  if (n !== anchor.n) setList({ n: anchor.n, epoch: epoch + 1, groups: startAt(anchor.ayah, count) });
  const { from, to } = rangeOf(groups);
  const elements = useRef(new Map<number, Element>()).current;
  const movedAt = useRef(0);
  const pausedAt = useRef(0);

  // Grows in small steps: first below, where the user reads on, then above.
  useEffect(() => {
    if (from === 1 && to === count) return;
    const timer = setInterval(() => {
      const below = to < count;
      if (!isShown()) pausedAt.current = Date.now(); // a moment longer, until Android has put the list back
      if (!below && Date.now() - pausedAt.current < PAUSE_MS) return;
      if (Date.now() - movedAt.current < QUIET_MS && !isNear(elements.get(below ? to : from), below)) return;
      const grown = below
        ? [...groups, { from: to + 1, to: Math.min(count, to + STEP) }]
        : [{ from: Math.max(1, from - STEP), to: from - 1 }, ...groups];
      setList((now) => (now.groups === groups ? { ...now, groups: grown } : now));
    }, STEP_MS);
    return () => clearInterval(timer);
  }, [groups, from, to, count, elements, isShown]);

  return {
    from,
    to,
    count,
    groups,
    /** Rises when the list starts again at another ayah. */
    epoch,
    /** The drawn rows, by ayah. */
    elements,
    restartAt: useCallback(
      (ayah: number) => setList((now) => ({ ...now, epoch: now.epoch + 1, groups: startAt(ayah, count) })),
      [count],
    ),
    /** Call this when the list scrolls: it doesn't grow meanwhile. */
    noteScroll: useCallback(() => {
      movedAt.current = Date.now();
    }, []),
    /**
     * Call this when the user touches the list or the app scrolls it. It doesn't grow above then, which would move it,
     * cancel the press and shift the target. Below it goes on, or the target couldn't reach the top.
     */
    pause: useCallback(() => {
      pausedAt.current = Date.now();
    }, []),
  };
}

function startAt(ayah: number, count: number): RowGroup[] {
  const from = clamp(ayah, 1, count);
  return [{ from, to: Math.min(count, from + FIRST_ROWS - 1) }];
}

const rangeOf = (groups: readonly RowGroup[]): RowGroup => ({
  from: groups[0].from,
  to: groups[groups.length - 1].to,
});

/** The position of an element on the screen, or null before it is drawn. */
export const screenRect = (node: unknown): DOMRect | null =>
  (node as Partial<Element> | null | undefined)?.getBoundingClientRect?.() ?? null;

/**
 * Whether to add rows at once. Below, if the last row is near the screen. Above, only if the first row is on the
 * screen, since adding rows there would stop a running scroll.
 */
function isNear(row: Element | undefined, below: boolean): boolean {
  const place = screenRect(row);
  if (!place) return true;
  return below ? place.top < 2400 : place.top > 0;
}
