import { useCallback, useEffect, useRef, useState } from 'react';
import { clamp } from '@/core/numbers';
import type { Anchor } from '@/core/reader/state';

const FIRST_ROWS = 6;
const STEP = 6;
const STEP_MS = 60;
const QUIET_MS = 220;
/** Longer than an ayah is held until its sheet opens. */
const PRESS_MS = 700;

export type Rows = ReturnType<typeof useRows>;

/** The ayahs that the list draws. Starts with a few, from the opened ayah on, and grows in both directions. */
export function useRows(anchor: Anchor, count: number) {
  const [range, setRange] = useState(() => ({ n: anchor.n, epoch: 0, ...rangeAt(anchor.ayah, count) }));
  const { n, epoch, from, to } = range;
  if (n !== anchor.n) setRange({ n: anchor.n, epoch: epoch + 1, ...rangeAt(anchor.ayah, count) });
  const elements = useRef(new Map<number, Element>()).current;
  const movedAt = useRef(0);
  const pressedAt = useRef(0);

  // Grows in small steps: first below, where the user reads on, then above.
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
    /** Rises when the list starts again at another ayah. */
    epoch,
    /** The drawn rows, by ayah. */
    elements,
    restartAt: useCallback(
      (ayah: number) => setRange((now) => ({ ...now, epoch: now.epoch + 1, ...rangeAt(ayah, count) })),
      [count],
    ),
    /** Call this when the list scrolls: it doesn't grow meanwhile. */
    noteScroll: useCallback(() => {
      movedAt.current = Date.now();
    }, []),
    /** Call this when the user touches the list: rows added above would move it and cancel the press. */
    noteTouch: useCallback(() => {
      pressedAt.current = Date.now();
    }, []),
  };
}

const rangeAt = (ayah: number, count: number) => {
  const from = clamp(ayah, 1, count);
  return { from, to: Math.min(count, from + FIRST_ROWS - 1) };
};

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
