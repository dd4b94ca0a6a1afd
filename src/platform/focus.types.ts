import type { RefObject } from 'react';
import type { View } from 'react-native';

/** Moves the focus into an overlay while it is open, and back when it closes. Phones also say its `name`. */
export type UseFocusWithin = (place: RefObject<View | null>, open: boolean, name?: string) => void;
