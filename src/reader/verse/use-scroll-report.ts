import { useLayoutEffect, useRef } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import { userScrollProps } from '@/src/platform/user-scroll';
import { useLayoutOnChange } from '@/src/ui/use-on-change';
import { useStableCallbacks } from '@/src/ui/use-stable-callbacks';
import type { MeasuredList } from './use-measured-list';
import type { useReadingPosition } from './use-reading-position';
import type { Rows } from './use-rows';

type Position = Pick<ReturnType<typeof useReadingPosition>, 'update' | 'returnIfTurned'>;

/** Calls `onRest` with the ayah that the user has scrolled to, once the list rests. Never scrolls the list itself. */
export function useScrollReport(
  rows: Rows,
  { userScroll, frameRef }: MeasuredList,
  position: Position,
  following: boolean,
  onRest: (ayah: number) => void,
) {
  // Counts a scroll that still glides when the user leaves the reader.
  useLayoutEffect(() => () => void userScroll.end(), [userScroll]);
  const epoch = useRef(-1);
  useLayoutOnChange([rows.epoch], () => {
    epoch.current = rows.epoch;
    return () => {
      epoch.current = -1;
      userScroll.reset();
    };
  });

  const onScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    if (rows.epoch !== epoch.current) return; // a late event of the list before
    const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
    if (position.returnIfTurned()) return; // the browser has scrolled, not the user
    rows.noteScroll();
    const read = position.update();
    // The last ayahs can't reach the top: at the end of the list they count as read.
    const ended =
      rows.to === rows.count && contentOffset.y + layoutMeasurement.height > contentSize.height - 2;
    userScroll.move(() => onRest(ended ? rows.count : read));
  };

  const { reportNow } = useStableCallbacks({
    reportNow: () => {
      if (userScroll.end()) return;
      // While the list follows the recitation, a scroll doesn't move the reading place. It does once that has stopped.
      if (following && userScroll.scrolledLast() && frameRef.current) onRest(position.update());
    },
  });
  return { scrollProps: { onScroll, ...userScrollProps(userScroll.hold) }, reportNow };
}
