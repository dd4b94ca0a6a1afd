import { ctx } from 'expo-router/_ctx';
import { preloadComponents } from './lazy-component';

/** Waits so long, since the open screen loads first. */
const SETTLED_MS = 1500;

/** Loads the code of all other screens while the browser is idle. */
export function preloadScreens() {
  const timer = setTimeout(() => {
    for (const route of ctx.keys()) ctx(route);
    void preloadComponents(idle);
  }, SETTLED_MS);
  return () => clearTimeout(timer);
}

const idle = () =>
  new Promise<void>((rest) => {
    if ('requestIdleCallback' in window) requestIdleCallback(() => rest());
    else setTimeout(rest, 50);
  });
