import { useCallback, useMemo, useState } from 'react';
import { dialFit } from '@/core/stage/falak/marks';
import { FALAK } from '@/core/stage/falak/render';
import { falakEdgeFit, falakSideFit } from '@/core/stage/world-fit';
import type { WorldFrame } from '../frame';

/** Room for the words until they have been measured. */
export const falakWordsRoom = (tablet: boolean) => (tablet ? 236 : 196);

/** Between the words and the deck's handle. */
const ABOVE_HANDLE = 10;
/** Smaller changes come from rounding. */
const SAME_HEIGHT = 1;

/** How the pictures stand on the stage: the dial above its words, and the end of a dive. */
export function useFits({ width, height, top, bottom: foot, tablet, compact }: Omit<WorldFrame, 'shift'>) {
  const bottom = foot + ABOVE_HANDLE;
  const of = `${width} ${height}`;
  const [words, setWords] = useState({ of, height: 0 });
  const room = (words.of === of && words.height) || falakWordsRoom(tablet);
  // For one stage the room only grows, or dial and words would push each other to and fro.
  const onWordsHeight = useCallback(
    (measured: number) =>
      setWords((known) =>
        known.of !== of || measured > known.height + SAME_HEIGHT ? { of, height: measured } : known,
      ),
    [of],
  );
  return useMemo(() => {
    const stage = { w: width, h: height };
    return {
      fit: compact
        ? falakSideFit(stage, FALAK.dialBox, top, bottom, room)
        : dialFit(FALAK, stage, top, bottom, room),
      edgeFit: falakEdgeFit(stage, FALAK.frame, FALAK.arc.apex, top, bottom, room),
      onWordsHeight,
    };
  }, [width, height, top, bottom, compact, room, onWordsHeight]);
}
