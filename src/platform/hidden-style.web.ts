import type { ViewStyle } from 'react-native';

/** Keeps the browser from painting a hidden view, which keeps its size and its scroll positions. */
export function hiddenStyle(hidden: boolean) {
  'worklet';
  return { visibility: hidden ? 'hidden' : 'inherit' } as ViewStyle;
}
