import { ctx } from 'expo-router/_ctx';
import { bringPieces } from './later';

/** After the start the screen that is open comes first. */
const SETTLED_MS = 1500;

/** Fetches the code of the screens that aren't open yet, while the browser has nothing else to do. */
export function bringScreens() {
  const timer = setTimeout(() => {
    for (const route of ctx.keys()) ctx(route);
    void bringPieces(idle);
  }, SETTLED_MS);
  return () => clearTimeout(timer);
}

const idle = () =>
  new Promise<void>((rest) => {
    if ('requestIdleCallback' in window) requestIdleCallback(() => rest());
    else setTimeout(rest, 50);
  });
