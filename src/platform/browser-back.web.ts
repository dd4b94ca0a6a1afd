import type { BackInterceptor, HoldBrowserBack } from './browser-back.types';
import { closeModals } from './open-modals';

const interceptors = new Set<BackInterceptor>();
let ownMove: 'leaving' | 'returning' | null = null;

/** Call this before the navigation adds its own listener: only an earlier listener can stop the event. */
export function watchBrowserBack() {
  window.addEventListener('popstate', moved);
  // The navigation calls `go` when a screen has closed. That is no press of the browser's button. As it never goes
  // further than its own entries reach, a `popstate` always follows.
  const go = history.go.bind(history);
  history.go = (steps) => {
    ownMove = 'leaving';
    go(steps);
  };
}

export const interceptBrowserBack = ((hold) => {
  interceptors.add(hold);
  return () => {
    interceptors.delete(hold);
  };
}) satisfies HoldBrowserBack;

/** Runs when the browser has already gone back. To stay, goes forward again, and hides both from the navigation. */
function moved(event: PopStateEvent) {
  const was = ownMove;
  ownMove = null;
  if (was === 'leaving') return;
  if (was === null && ![...interceptors].some((hold) => hold(leave))) {
    closeModals(); // a tab keeps its sheets, which would cover the other
    return;
  }
  event.stopImmediatePropagation();
  if (was === 'returning') return;
  ownMove = 'returning';
  history.forward();
}

function leave() {
  ownMove = 'leaving';
  history.back();
}
