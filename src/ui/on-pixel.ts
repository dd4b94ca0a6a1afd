import { PixelRatio } from 'react-native';

const SHARPNESS = PixelRatio.get();

/** Moved by whole pixels of the screen, words stay sharp, and a browser needn't blend each with its neighbours. */
export function onPixel(distance: number) {
  'worklet';
  return Math.round(distance * SHARPNESS) / SHARPNESS;
}
