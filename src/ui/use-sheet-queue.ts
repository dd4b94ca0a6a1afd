import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';

/** The number of closing sheets. */
let closingSheets = 0;
/** Functions that show the sheets waiting for them. */
const waiting = new Set<() => void>();

/**
 * Shows one sheet at a time: a sheet that opens while another closes waits for it. The sheet calls `gone` when it has
 * slid out; `onGone` follows when it is off the screen.
 */
export function useSheetQueue(open: boolean, onGone?: () => void) {
  const [shown, setShown] = useState(false);
  const counted = useRef(false);
  const wasShown = useRef(false);

  const stopCounting = useEffectEvent(() => {
    if (!counted.current) return;
    counted.current = false;
    closingSheets -= 1;
    if (closingSheets === 0) for (const show of [...waiting]) show();
  });

  // A layout effect, so that a closing sheet is counted before one that opens at the same time checks the number.
  useLayoutEffect(() => {
    if (open) stopCounting();
    else if (shown && !counted.current) {
      counted.current = true;
      closingSheets += 1;
    }
  }, [open, shown]);

  useEffect(() => {
    if (!open) return;
    const show = () => {
      waiting.delete(show);
      setShown(true);
    };
    if (closingSheets === 0) show();
    else waiting.add(show);
    return () => {
      waiting.delete(show);
    };
  }, [open]);

  const finishClosing = useEffectEvent(() => {
    if (open) return;
    stopCounting();
    onGone?.();
  });
  useEffect(() => {
    if (wasShown.current && !shown) finishClosing();
    wasShown.current = shown;
  }, [shown]);

  useEffect(() => () => stopCounting(), []);

  return { shown, gone: () => !open && setShown(false) };
}
