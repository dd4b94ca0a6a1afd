import { useCallback, useMemo, useState } from 'react';
import { dialFit } from '@/core/stage/falak/marks';
import { falakPlacement } from '@/core/stage/falak/placement';
import { FALAK } from '@/core/stage/falak/render';
import { FALAK_RENDERS, falakLayoutName } from '@/core/stage/falak/renders';
import { falakEdgeFit, falakSideFit } from '@/core/stage/world-fit';
import { useSides } from '@/src/ui/layout';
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
/** Half of the deck's handle, which stands in the middle below the stage. */
const HANDLE = 20;
/** What names over and under the ring need beside a wide dial's own room, in parts of their type size. */
const NAMES = { over: 3.1, under: 1.7 };
/** Wide pictures are black below a dive's arc: where one ends, the stage goes on. */
const BLACK_FOOT = 1.25;

/**
 * How the pictures stand on the stage: the dial above its words or beside a `column` of them, and the end of a dive.
 * Names have the size `type`.
 */
export function useFits(
  { width, height, top, bottom: foot, tablet, compact }: Omit<WorldFrame, 'shift'>,
  type: number,
  uprightOnly: boolean,
) {
  const { left, right } = useSides().column;
  const bottom = foot + ABOVE_HANDLE;
  const render = compact || uprightOnly ? FALAK : FALAK_RENDERS[falakLayoutName(width, height)];
  const wide = render.fit === 'cover';
  const of = `${width} ${height}`;
  const [words, setWords] = useState({ of, height: 0 });
  const wanted = (words.of === of && words.height) || falakWordsRoom(tablet);
  const free = height - top - bottom;
  const most = compact || wide ? free : Math.max(WORDS_LEAST, free - Math.max(DIAL_ROOM, free / 2));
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
    const { frame, dialBox, arc } = render;
    const edge = wide ? { w: frame.w, h: frame.h * BLACK_FOOT } : frame;
    const shared = {
      render,
      wordsScale,
      edgeFit: falakEdgeFit(stage, edge, arc.apex, top, bottom, room),
      onWordsHeight,
    };
    /** Where names may stand, from one side of the stage to the other. */
    const namesRoom = (x: number, end: number, lowest = height - bottom) => ({
      x,
      y: top - 2,
      w: end - x,
      h: lowest - top + 2,
    });
    if (wide) {
      const insets = { top, right, bottom: bottom + NAMES.under * type, left };
      const screen = { width, height, insets, topBar: NAMES.over * type, textHeight: room };
      const { text, ...dial } = falakPlacement(screen, render, dialBox);
      return {
        ...shared,
        fit: { scale: dial.scale, left: dial.left, top: dial.top, wordsTop: text.y },
        labelRoom: namesRoom(text.x + text.w, width - right - EDGE),
        column: { left: text.x, width: text.w },
      };
    }
    if (compact)
      return {
        ...shared,
        fit: falakSideFit(stage, dialBox, top + type, bottom, room),
        labelRoom: namesRoom(EDGE, width / 2),
        column: { left: width / 2 + HANDLE, width: width / 2 - HANDLE - right },
      };
    const fit = dialFit(render, stage, top, bottom, room, type);
    return { ...shared, fit, labelRoom: namesRoom(EDGE, width - EDGE, fit.wordsTop), column: null };
  }, [width, height, top, bottom, left, right, compact, render, wide, type, room, wordsScale, onWordsHeight]);
}
