import { useEffect, useState } from 'react';

/** A timer that stops when it is restarted, or when the component unmounts. */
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
