import type { ViewStyle } from 'react-native';

/** A phone draws nothing of a view without opacity, so there is nothing more to say. */
export function outOfSight(_hidden: boolean): ViewStyle {
  'worklet';
  return {};
}
