import { useCallback, useState } from 'react';
import { type NativeScrollEvent, type NativeSyntheticEvent, StyleSheet } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useReducedMotion } from './display';
import { color } from './theme';

/** How far a screen is scrolled before the status bar needs a ground of its own. */
const SHADE_FROM = 4;

const shadeShows = (offset: number) => offset > SHADE_FROM;

/** Covers the status bar's area of a screen that is drawn beneath it, once content has scrolled there. */
export function StatusShade({ on }: { on: boolean }) {
  const { top } = useSafeAreaInsets();
  const transitionDuration = useReducedMotion() ? 0 : 180;
  if (top === 0) return null;
  return (
    <Animated.View
      testID="status.shade"
      pointerEvents="none"
      style={[
        styles.shade,
        { height: top, opacity: on ? 1 : 0 },
        { transitionProperty: 'opacity', transitionDuration, transitionTimingFunction: 'ease-out' },
      ]}
    />
  );
}

type OnScroll = (event: NativeSyntheticEvent<NativeScrollEvent>) => void;

/** Whether the shade shows, and the scroll handler that finds out. */
export function useScrolled(): { on: boolean; onScroll: OnScroll } {
  const [on, setOn] = useState(false);
  const onScroll = useCallback<OnScroll>(
    ({ nativeEvent }) => setOn(shadeShows(nativeEvent.contentOffset.y)),
    [],
  );
  return { on, onScroll };
}

/** A scroll view's properties with one more listener. */
export const withShade = <Props extends { onScroll?: OnScroll }>(
  props: Props,
  onScroll: OnScroll,
): Props => ({
  ...props,
  onScroll: (event: Parameters<OnScroll>[0]) => {
    props.onScroll?.(event);
    onScroll(event);
  },
});

const styles = StyleSheet.create({
  shade: { position: 'absolute', top: 0, left: 0, right: 0, backgroundColor: color.night },
});
