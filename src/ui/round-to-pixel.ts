import { PixelRatio } from 'react-native';

const SHARPNESS = PixelRatio.get();

/** Rounds a distance to whole screen pixels, so that moving text stays sharp and is drawn faster. */
export function roundToPixel(distance: number) {
  'worklet';
  return Math.round(distance * SHARPNESS) / SHARPNESS;
}
