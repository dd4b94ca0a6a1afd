import type { ReactElement } from 'react';
import type { GestureType } from 'react-native-gesture-handler';

/** Wraps a vertical list inside of a pan gesture, so that the gesture gets its drags. */
export type PanAwareScroll = (props: {
  pans: readonly GestureType[];
  /** At this end of the list, dragging further goes to the gesture. */
  dragsPastEnd?: 'top' | 'end';
  children: ReactElement;
}) => ReactElement;
