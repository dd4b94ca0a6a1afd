import type { Hold, HoldBrowserBack } from './browser-back.types';

let asked: Hold | null = null;
let passing: 'leaving' | 'returning' | null = null;

/** Call this before the navigation adds its own listener: only an earlier listener can stop the event. */
export const watchBrowserBack = () => window.addEventListener('popstate', moved);

export const holdBrowserBack = ((hold) => {
  asked = hold;
  return () => {
    asked = null;
  };
}) satisfies HoldBrowserBack;

/** Runs when the browser has already gone back. To stay, goes forward again, and hides both from the navigation. */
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
