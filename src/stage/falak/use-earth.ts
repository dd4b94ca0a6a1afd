import { useEffect, useMemo, useRef, useState } from 'react';
import { type FalakRender, falakEarthUrl } from '@/core/stage/falak/render';
import { useTimer } from '@/src/ui/use-timer';

/** A dragged hour rests this long before its picture is fetched. */
const SCRUB_REST_MS = 250;

/** The Earth's picture: that of the hour, or the last good one where it doesn't come. */
export function useEarth(render: FalakRender, frame: number, frameNow: number, dragging: boolean) {
  const [shown, setShown] = useState(frame);
  const good = useRef<number | null>(null);
  const rest = useTimer();
  useEffect(() => {
    if (dragging) rest.start(SCRUB_REST_MS, () => setShown(frame));
    else {
      rest.stop();
      setShown(frame);
    }
  }, [frame, dragging, rest]);
  return useMemo(
    () => ({
      url: falakEarthUrl(render, shown),
      loaded: () => {
        good.current = shown;
      },
      /** False when nothing can take its place. */
      failed: () => {
        const last = good.current;
        if (shown === frameNow || last === null || last === shown) return false;
        setShown(last);
        return true;
      },
    }),
    [render, shown, frameNow],
  );
}
