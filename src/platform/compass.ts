import { watchHeadingAsync } from 'expo-location';
import type { WatchHeading } from './compass.types';

export const watchHeading = (async (tell) => {
  try {
    const watch = await watchHeadingAsync(({ trueHeading, magHeading, accuracy }) => {
      // A phone that doesn't know where it is gives -1 for true north.
      const trueNorth = trueHeading >= 0;
      tell({ degrees: trueNorth ? trueHeading : magHeading, accuracy, trueNorth });
    });
    return () => watch.remove();
  } catch {
    return null;
  }
}) satisfies WatchHeading;
