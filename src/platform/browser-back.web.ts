import type { Hold, HoldBrowserBack } from './browser-back.types';

let asked: Hold | null = null;
let passing: 'leaving' | 'returning' | null = null;

/** Has to be called before the navigation listens for itself: who comes first can keep the others from hearing. */
export const watchBrowserBack = () => window.addEventListener('popstate', moved);

export const holdBrowserBack = ((hold) => {
  asked = hold;
  return () => {
    asked = null;
  };
}) satisfies HoldBrowserBack;

/** The browser has gone back by the time it tells. So it is sent forward again, and the navigation hears of neither. */
function moved(event: PopStateEvent) {
  const was = passing;
  passing = null;
  if (was === 'leaving' || (was === null && !asked?.(leave))) return;
  event.stopImmediatePropagation();
  if (was === 'returning') return;
  passing = 'returning';
  history.forward();
}

function leave() {
  passing = 'leaving';
  history.back();
}
