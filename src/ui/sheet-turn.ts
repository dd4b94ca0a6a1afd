import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';

/** How many sheets are on their way out. */
let leaving = 0;
/** What shows the sheets that were opened meanwhile. */
const waiting = new Set<() => void>();

/**
 * One sheet at a time: a sheet that opens while another leaves is shown after that has gone.
 * `gone` is called by the sheet when it has slid out; `onGone` follows when it is off the screen.
 */
export function useSheetTurn(open: boolean, onGone?: () => void) {
  const [shown, setShown] = useState(false);
  const counted = useRef(false);
  const wasShown = useRef(false);

  const stopCounting = useEffectEvent(() => {
    if (!counted.current) return;
    counted.current = false;
    leaving -= 1;
    if (leaving === 0) for (const show of [...waiting]) show();
  });

  // Before any other effect, so that a sheet which closes is counted when one that opens with it asks.
  useLayoutEffect(() => {
    if (open) stopCounting();
    else if (shown && !counted.current) {
      counted.current = true;
      leaving += 1;
    }
  }, [open, shown]);

  useEffect(() => {
    if (!open) return;
    const show = () => {
      waiting.delete(show);
      setShown(true);
    };
    if (leaving === 0) show();
    else waiting.add(show);
    return () => {
      waiting.delete(show);
    };
  }, [open]);

  const tellGone = useEffectEvent(() => {
    if (open) return;
    stopCounting();
    onGone?.();
  });
  useEffect(() => {
    if (wasShown.current && !shown) tellGone();
    wasShown.current = shown;
  }, [shown]);

  useEffect(() => () => stopCounting(), []);

  return { shown, gone: () => !open && setShown(false) };
}
