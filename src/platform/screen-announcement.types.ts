import type { RefObject } from 'react';
import type { View } from 'react-native';

/**
 * Announces a new screen, or a new step of one, to screen readers, and moves the keyboard focus there. Without a title
 * it announces the screen's heading; with null it leaves that to the screens inside.
 */
export type UseScreenAnnouncement = (
  place: RefObject<View | null>,
  inFront: boolean,
  title: string | null,
) => void;
