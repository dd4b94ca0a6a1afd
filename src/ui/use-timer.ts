import { useEffect, useState } from 'react';

/** One timer for a component. Starting it anew ends the one before, and leaving the screen ends it. */
export function useTimer() {
  const [timer] = useState(() => {
    let running: ReturnType<typeof setTimeout> | undefined;
    const stop = () => clearTimeout(running);
    return {
      stop,
      start: (ms: number, run: () => void) => {
        stop();
        running = setTimeout(run, ms);
      },
    };
  });
  useEffect(() => timer.stop, [timer]);
  return timer;
}
