import type { BackgroundImageValue, ViewStyle } from 'react-native';

/** The style that paints gradients behind a view. The same list always gives the same style. */
export type BackgroundImage = (images: readonly BackgroundImageValue[]) => ViewStyle;
