import type { RefObject } from 'react';
import type { View } from 'react-native';

/**
 * Tells who doesn't see the screen that another one has come, or another step of one, and takes the keyboard there.
 * Without a title the screen's own heading is told; null leaves it to the screens inside.
 */
export type UseArrival = (place: RefObject<View | null>, inFront: boolean, title: string | null) => void;
