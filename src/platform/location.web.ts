import type { GeoPoint } from '@/core/prayer/geo';
import type { Location, LocationPermission } from './location.types';

// A closed page can't get the location, so the browser has no fences.
const NEVER: LocationPermission = { granted: false, canAskAgain: false, precise: true };

export const location = {
  permission: async () => answer(await query()),
  askPermission: async () => {
    const asked = await query();
    if (asked.state === 'prompt') {
      await new Promise((decided) => {
        asked.addEventListener('change', decided, { once: true });
        navigator.geolocation.getCurrentPosition(decided, decided);
      });
    }
    return answer(asked);
  },
  permissionWhileClosed: async () => NEVER,
  askPermissionWhileClosed: async () => NEVER,

  lastKnown: async (maximumAge) => {
    if ((await query()).state !== 'granted') return null;
    // With a timeout of 0 the browser returns only a position that it already has.
    return position({ maximumAge, timeout: 0 }).catch(() => null);
  },
  current: () => position({}),
  watch: async (_everyMetres, notify) => {
    const watch = navigator.geolocation.watchPosition((fix) => notify(point(fix)));
    return () => navigator.geolocation.clearWatch(watch);
  },
  namesAt: async () => null,

  defineFence: () => {},
  hasFence: async () => false,
  drawFence: async () => {
    throw new Error('A browser follows nobody while its page is closed');
  },
  removeFence: async () => {},
} satisfies Location;

// Reads the user's answer. Requesting a position would ask them.
const query = () => navigator.permissions.query({ name: 'geolocation' });

const answer = ({ state }: PermissionStatus): LocationPermission => ({
  granted: state === 'granted',
  canAskAgain: state === 'prompt',
  precise: true,
});

const position = (options: PositionOptions) =>
  new Promise<GeoPoint>((resolve, reject) => {
    navigator.geolocation.getCurrentPosition((fix) => resolve(point(fix)), reject, options);
  });

const point = ({ coords }: GeolocationPosition): GeoPoint => ({
  lat: coords.latitude,
  lng: coords.longitude,
});
