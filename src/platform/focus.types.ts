import type { RefObject } from 'react';
import type { View } from 'react-native';

/** Takes the focus into a part of the screen while it lies over the rest, and gives it back afterwards. */
export type UseFocusWithin = (place: RefObject<View | null>, open: boolean) => void;
