import { requireOptionalNativeModule } from 'expo';
import { enableNetworkProviderAsync, type LocationHeadingObject, watchHeadingAsync } from 'expo-location';
import { getOrientationAsync, Orientation } from 'expo-screen-orientation';
import { Dimensions } from 'react-native';
import type { Compass } from './compass.types';
import { openPhoneSettings } from './links';
import { location } from './location';

/** Null in a build without the app's own Android module, `modules/phone`. */
const screen = requireOptionalNativeModule<{ quarterTurns(): number | null }>('VelmoScreen');

/** The library guesses from the window's shape, and errs by a quarter turn in half a screen and on opened foldables. */
const QUARTER_TURNS: Partial<Record<Orientation, number>> = {
  [Orientation.LANDSCAPE_RIGHT]: 1,
  [Orientation.PORTRAIT_DOWN]: 2,
  [Orientation.LANDSCAPE_LEFT]: 3,
};

/** Degrees from the phone's own top, which the sensor measures, to the upper edge of a turned screen. */
async function upperEdge(): Promise<number> {
  const orientation = async () => QUARTER_TURNS[await getOrientationAsync().catch(() => Orientation.UNKNOWN)];
  return 90 * (screen?.quarterTurns() ?? (await orientation()) ?? 0);
}

export const compass = {
  // Android gives headings only to apps with the location permission.
  allowed: async () => (await location.permission()).granted,
  ask: async () => {
    const { granted, canAskAgain } = await location.permission();
    // True north can't be known while the phone's location is off: the phone then asks to turn it on.
    if (granted) await enableNetworkProviderAsync().catch(() => {});
    if (granted || canAskAgain) return granted || (await location.askPermission()).granted;
    await openPhoneSettings();
    return false;
  },
  watch: async (notify) => {
    let last: LocationHeadingObject | undefined;
    const say = async () => {
      const turned = await upperEdge();
      if (!last) return;
      const { trueHeading, magHeading, accuracy } = last;
      // -1 means that true north is unknown. Other negative headings are just left of it.
      const trueNorth = trueHeading !== -1;
      const degrees = ((trueNorth ? trueHeading : magHeading) + turned + 360) % 360;
      notify({ degrees, accuracy, trueNorth });
    };
    try {
      const watch = await watchHeadingAsync((heading) => {
        last = heading;
        void say();
      });
      const turns = Dimensions.addEventListener('change', () => void say());
      return () => {
        last = undefined;
        turns.remove();
        watch.remove();
      };
    } catch {
      return null;
    }
  },
} satisfies Compass;
