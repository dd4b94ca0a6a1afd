import { useEffect, useMemo, useRef, useState } from 'react';
import { type FalakRender, falakEarthUrl } from '@/core/stage/falak/render';
import { useTimer } from '@/src/ui/use-timer';

/** How long a dragged bead has to rest before the Earth's picture of its hour is loaded. */
const DRAG_REST_MS = 250;

/**
 * The Earth's picture for `frame`, or the last one if that can't be loaded. `currentFrame` is the frame for the present
 * time.
 */
export function useEarth(render: FalakRender, frame: number, currentFrame: number, isDragged: boolean) {
  const [shownFrame, setShownFrame] = useState(frame);
  const lastLoaded = useRef<number | null>(null);
  const dragTimer = useTimer();
  useEffect(() => {
    if (isDragged) dragTimer.start(DRAG_REST_MS, () => setShownFrame(frame));
    else {
      dragTimer.stop();
      setShownFrame(frame);
    }
  }, [frame, isDragged, dragTimer]);
  return useMemo(
    () => ({
      url: falakEarthUrl(render, shownFrame),
      onLoad: () => {
        lastLoaded.current = shownFrame;
      },
      /** Goes back to the last picture that was loaded. False if there is none, or if the picture of now has failed. */
      fallBackToLast: () => {
        const last = lastLoaded.current;
        if (shownFrame === currentFrame || last === null || last === shownFrame) return false;
        setShownFrame(last);
        return true;
      },
    }),
    [render, shownFrame, currentFrame],
  );
}
