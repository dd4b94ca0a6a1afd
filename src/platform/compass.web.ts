import type { Compass } from './compass.types';

/** A browser without a compass sends no event, or a single empty one. */
const ANSWERS_WITHIN_MS = 1000;

export const compass = {
  // A browser gives headings to every page served over HTTPS.
  allowed: async () => true,
  ask: async () => true,
  watch: (notify) =>
    new Promise((resolve) => {
      const stop = () => window.removeEventListener('deviceorientationabsolute', read);
      const none = () => {
        stop();
        resolve(null);
      };
      const patience = setTimeout(none, ANSWERS_WITHIN_MS);
      const read = ({ alpha }: DeviceOrientationEvent) => {
        clearTimeout(patience);
        if (alpha === null) return none();
        resolve(stop);
        // Alpha counts anticlockwise from true north, and ignores that the screen is turned.
        const degrees = (360 - alpha + (screen.orientation?.angle ?? 0)) % 360;
        notify({ degrees, accuracy: null, trueNorth: true });
      };
      window.addEventListener('deviceorientationabsolute', read);
    }),
} satisfies Compass;
