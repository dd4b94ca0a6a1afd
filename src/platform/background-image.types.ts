import type { BackgroundImageValue, ViewStyle } from 'react-native';

/** The style that paints gradients behind a view. */
export type BackgroundImage = (images: readonly BackgroundImageValue[]) => ViewStyle;
