import type { ViewStyle } from 'react-native';

/** For a view that keeps its size and its lists' places while nobody sees it: a browser then paints nothing of it. */
export function outOfSight(hidden: boolean) {
  'worklet';
  return { visibility: hidden ? 'hidden' : 'inherit' } as ViewStyle;
}
