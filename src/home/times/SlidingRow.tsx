import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';

type Props = {
  /** Which child is shown. Between two whole numbers both are partly visible. */
  position: SharedValue<number>;
  /** Set to the width of the row, which each child has as well. */
  width?: SharedValue<number>;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
};

/** Shows one of its children at a time, and slides from one to the next. */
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
