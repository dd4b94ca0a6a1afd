import { useCallback, useEffect, useState } from 'react';
import { useTimer } from '@/src/ui/use-timer';

const MOON_CHIP_MS = 5000;

/** Whether the Hijri day is shown beside the Moon: for a while after a tap on it. */
export function useMoonChip(isLive: boolean) {
  const [isShown, setShown] = useState(false);
  const timer = useTimer();
  const hide = useCallback(() => {
    timer.stop();
    setShown(false);
  }, [timer]);
  const toggle = useCallback(() => {
    setShown((shown) => !shown);
    timer.start(MOON_CHIP_MS, hide);
  }, [timer, hide]);
  useEffect(() => {
    if (!isLive) hide();
  }, [isLive, hide]);
  return { isShown, toggle, hide };
}
