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

/** The dial keeps half of an upright stage, and at least this height; the words are drawn smaller if need be. */
const DIAL_ROOM = 130;
const WORDS_LEAST = 90;
/** What the names keep free at the stage's edges. */
const EDGE = 8;

/** How the pictures stand on the stage: the dial above its words, and the end of a dive. Names have the size `type`. */
export function useFits(
  { width, height, top, bottom: foot, tablet, compact }: Omit<WorldFrame, 'shift'>,
  type: number,
) {
  const bottom = foot + ABOVE_HANDLE;
  const of = `${width} ${height}`;
  const [words, setWords] = useState({ of, height: 0 });
  const wanted = (words.of === of && words.height) || falakWordsRoom(tablet);
  const free = height - top - bottom;
  const most = compact ? free : Math.max(WORDS_LEAST, free - Math.max(DIAL_ROOM, free / 2));
  const wordsScale = Math.min(1, most / wanted);
  const room = wanted * wordsScale;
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
    const fit = compact
      ? falakSideFit(stage, FALAK.dialBox, top + type, bottom, room)
      : dialFit(FALAK, stage, top, bottom, room, type);
    const labelRoom = {
      x: EDGE,
      y: top - 2,
      w: (compact ? width / 2 : width - EDGE) - EDGE,
      h: (compact ? height - bottom : fit.wordsTop) - top + 2,
    };
    return {
      fit,
      labelRoom,
      wordsScale,
      edgeFit: falakEdgeFit(stage, FALAK.frame, FALAK.arc.apex, top, bottom, room),
      onWordsHeight,
    };
  }, [width, height, top, bottom, compact, type, room, wordsScale, onWordsHeight]);
}
