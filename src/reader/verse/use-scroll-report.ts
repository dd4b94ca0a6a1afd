import { useLayoutEffect, useRef } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import { hasScreenReader } from '@/src/platform/screen-reader';
import { userScrollProps } from '@/src/platform/user-scroll';
import { useLayoutOnChange } from '@/src/ui/use-on-change';
import { useStableCallbacks } from '@/src/ui/use-stable-callbacks';
import type { MeasuredList } from './use-measured-list';
import type { useReadingPosition } from './use-reading-position';
import type { Rows } from './use-rows';

type Position = Pick<ReturnType<typeof useReadingPosition>, 'update' | 'returnIfTurned' | 'lastSeen'>;

/**
 * Calls `onSettle` with the ayah that the user has scrolled to, once the list rests. Never scrolls the list, except
 * back to the same line when the phone was turned.
 */
export function useScrollReport(
  rows: Rows,
  { userScroll, frameRef }: MeasuredList,
  position: Position,
  following: boolean,
  onSettle: (ayah: number) => void,
) {
  // Counts a scroll that still glides when the user leaves the reader, before the next effect forgets it.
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
    if (hasScreenReader()) userScroll.scrollByCommand(contentSize.height);
    userScroll.move(() => onSettle(ended ? rows.count : read));
  };

  const callbacks = useStableCallbacks({
    lastSeen: position.lastSeen,
    endScroll: () => {
      if (userScroll.end()) return;
      // While the list follows the recitation, the reader ignores scrolls. Once that stops, the last one counts.
      if (following && userScroll.scrolledLast() && frameRef.current) onSettle(position.update());
    },
  });
  return { scrollProps: { onScroll, ...userScrollProps(userScroll.hold) }, ...callbacks };
}
