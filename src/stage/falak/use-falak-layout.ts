import { useCallback, useEffect, useMemo, useState } from 'react';
import { falakLayout, maxWordsHeight } from '@/core/stage/falak/layout';
import { FALAK } from '@/core/stage/falak/render';
import { FALAK_RENDERS, falakLayoutName } from '@/core/stage/falak/renders';
import { useTextScale } from '@/src/ui/display';
import { useSides } from '@/src/ui/layout';
import type { WorldFrame } from '../world-frame';

/** The type size of the prayers' names. */
const LABEL_SIZE = 15;
/** Between the words and the deck's handle. */
const ABOVE_HANDLE = 10;
/** Smaller changes of the words' height come from rounding. */
const SAME_HEIGHT = 1;

/** Room for the words until they have been measured. */
export const falakWordsRoom = (tablet: boolean) => (tablet ? 236 : 196);

/** Which set of pictures suits the stage, and where it stands there with its words. */
export function useFalakLayout(frame: Omit<WorldFrame, 'shift'>, isLive: boolean) {
  const { width, height, top, tablet, compact } = frame;
  const { left, right } = useSides().column;
  const bottom = frame.bottom + ABOVE_HANDLE;
  const labelSize = useTextScale()(LABEL_SIZE);

  // The wide pictures may fail to load where the upright ones are still on the phone.
  const [uprightOnly, setUprightOnly] = useState(false);
  useEffect(() => {
    if (!isLive) setUprightOnly(false);
  }, [isLive]);
  const render = compact || uprightOnly ? FALAK : FALAK_RENDERS[falakLayoutName(width, height)];
  /** Shows the upright pictures instead of the wide ones. False if it is the upright ones that failed. */
  const fallBackToUpright = useCallback(() => {
    setUprightOnly(true);
    return render !== FALAK;
  }, [render]);

  const stageKey = `${width} ${height}`;
  const [words, setWords] = useState({ stageKey, height: 0 });
  const wordsHeight = (words.stageKey === stageKey && words.height) || falakWordsRoom(tablet);
  // On one stage the words' room only grows, or dial and words would push each other to and fro.
  const onWordsHeight = useCallback(
    (measured: number) =>
      setWords((known) =>
        known.stageKey !== stageKey || measured > known.height + SAME_HEIGHT
          ? { stageKey, height: measured }
          : known,
      ),
    [stageKey],
  );

  return useMemo(() => {
    const stage = { width, height, top, right, bottom, left, compact };
    const wordsScale = Math.min(1, maxWordsHeight(render, stage) / wordsHeight);
    return {
      ...falakLayout(render, stage, wordsHeight * wordsScale, labelSize),
      render,
      labelSize,
      wordsScale,
      onWordsHeight,
      fallBackToUpright,
    };
  }, [
    width,
    height,
    top,
    right,
    bottom,
    left,
    compact,
    render,
    labelSize,
    wordsHeight,
    onWordsHeight,
    fallBackToUpright,
  ]);
}

export type FalakLayout = ReturnType<typeof useFalakLayout>;
