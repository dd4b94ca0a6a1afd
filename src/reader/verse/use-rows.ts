import { useCallback, useEffect, useRef, useState } from 'react';
import { clamp } from '@/core/numbers';
import type { Anchor } from '@/core/reader/reader';

const FIRST_ROWS = 6;
const STEP = 6;
const STEP_MS = 60;
const QUIET_MS = 220;
/** Longer than an ayah is held until its sheet opens. */
const PRESS_MS = 700;

export type Rows = ReturnType<typeof useRows>;

/** What lies in the list of a surah: it begins at the ayah that is asked for, and grows both ways. */
export function useRows(anchor: Anchor, count: number) {
  const [range, setRange] = useState(() => ({ n: anchor.n, epoch: 0, ...rangeAt(anchor.ayah, count) }));
  const { n, epoch, from, to } = range;
  if (n !== anchor.n) setRange({ n: anchor.n, epoch: epoch + 1, ...rangeAt(anchor.ayah, count) });
  const elements = useRef(new Map<number, Element>()).current;
  const movedAt = useRef(0);
  const pressedAt = useRef(0);

  // Grows in small steps: first below, where one reads on, then above.
  useEffect(() => {
    if (from === 1 && to === count) return;
    const timer = setInterval(() => {
      if (Date.now() - pressedAt.current < PRESS_MS) return;
      const below = to < count;
      if (Date.now() - movedAt.current < QUIET_MS && !isNear(elements.get(below ? to : from), below)) return;
      setRange((now) =>
        below
          ? { ...now, to: Math.min(count, now.to + STEP) }
          : { ...now, from: Math.max(1, now.from - STEP) },
      );
    }, STEP_MS);
    return () => clearInterval(timer);
  }, [from, to, count, elements]);

  return {
    from,
    to,
    count,
    /** Each beginning is a list of its own. */
    epoch,
    /** The rows that stand, by ayah. */
    elements,
    restartAt: useCallback(
      (ayah: number) => setRange((now) => ({ ...now, epoch: now.epoch + 1, ...rangeAt(ayah, count) })),
      [count],
    ),
    /** A list that moves is left alone. */
    noteScroll: useCallback(() => {
      movedAt.current = Date.now();
    }, []),
    /** Rows that come above move the list, and a list that moves takes the press from what is touched. */
    noteTouch: useCallback(() => {
      pressedAt.current = Date.now();
    }, []),
  };
}

const rangeAt = (ayah: number, count: number) => {
  const from = clamp(ayah, 1, count);
  return { from, to: Math.min(count, from + FIRST_ROWS - 1) };
};

/** Where something stands on the screen; null before it is elements. */
export const screenRect = (node: unknown): DOMRect | null =>
  (node as Partial<Element> | null | undefined)?.getBoundingClientRect?.() ?? null;

/**
 * Whether the next rows are wanted at once: below, when the last one comes near the screen; above only when the first
 * one is in sight, since they would stop a scrolling that is under way.
 */
function isNear(row: Element | undefined, below: boolean): boolean {
  const place = screenRect(row);
  if (!place) return true;
  return below ? place.top < 2400 : place.top > 0;
}
