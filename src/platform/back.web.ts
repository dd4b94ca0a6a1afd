import { useEffect, useEffectEvent } from 'react';

const open: (() => void)[] = [];

const leaveLast = (event: KeyboardEvent) => {
  if (event.key === 'Escape' && !event.isComposing) open.at(-1)?.();
};

// The Escape key is the browser's back button for what lies over a screen.
export function useBack(on: boolean, leave: () => void) {
  const back = useEffectEvent(leave);
  useEffect(() => {
    if (!on) return;
    const mine = () => back();
    open.push(mine);
    // On the way down, since text fields keep their keys to themselves. The same listener twice is one.
    document.addEventListener('keydown', leaveLast, true);
    return () => {
      open.splice(open.indexOf(mine), 1);
    };
  }, [on]);
}
