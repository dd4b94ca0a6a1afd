import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';

type Props = {
  /** The child that is seen; between two of them, both in part. */
  position: SharedValue<number>;
  /** Told the box's width, which each child has. */
  width?: SharedValue<number>;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
};

/** A box that stands still, and in it a row of boxes as wide, of which one is seen. */
export function SlidingRow({ position, width, style, children }: Props) {
  const measured = useSharedValue(0);
  const row = useAnimatedStyle(() => ({ transform: [{ translateX: -position.value * measured.value }] }));
  return (
    <View
      onLayout={({ nativeEvent: { layout } }) => {
        measured.value = layout.width;
        if (width) width.value = layout.width;
      }}
      style={[styles.box, style]}
    >
      <Animated.View style={[styles.row, row]}>{children}</Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  box: { overflow: 'hidden' },
  row: { flexDirection: 'row', flexGrow: 1, flexShrink: 1, willChange: 'transform' } as ViewStyle,
});
