import { useEffect, useEffectEvent } from 'react';

const open: (() => void)[] = [];

const leaveLast = (event: KeyboardEvent) => {
  if (event.key === 'Escape' && !event.isComposing) open.at(-1)?.();
};

// In the browser the Escape key closes what lies over a screen.
export function useBack(on: boolean, leave: () => void) {
  const back = useEffectEvent(leave);
  useEffect(() => {
    if (!on) return;
    const mine = () => back();
    open.push(mine);
    // In the capture phase, since text fields stop key events. Adding the same listener again has no effect.
    document.addEventListener('keydown', leaveLast, true);
    return () => {
      open.splice(open.indexOf(mine), 1);
    };
  }, [on]);
}
