import { useCallback, useState } from 'react';
import { type NativeScrollEvent, type NativeSyntheticEvent, StyleSheet } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useReducedMotion } from './display';
import { color } from './theme';

/** The shade shows from this scroll position on. */
const SHADE_FROM = 4;

const shadeShows = (offset: number) => offset > SHADE_FROM;

/** Covers the area under the status bar while content is scrolled there. */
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

/** Whether to show the shade, and the scroll handler that updates this. */
export function useScrolled(): { on: boolean; onScroll: OnScroll } {
  const [on, setOn] = useState(false);
  const onScroll = useCallback<OnScroll>(
    ({ nativeEvent }) => setOn(shadeShows(nativeEvent.contentOffset.y)),
    [],
  );
  return { on, onScroll };
}

/** Adds a scroll listener to a scroll view's props. */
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
