import type { ViewStyle } from 'react-native';

/** Not needed: a phone doesn't draw a view without opacity. */
export function hiddenStyle(_hidden: boolean): ViewStyle {
  'worklet';
  return {};
}
