import { type PropsWithChildren, useMemo } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Gradient, type GradientSpec } from './Gradient';

type Props = PropsWithChildren<{
  ground: string;
  /** Whether rows can be under it. Without them it needs no ground. */
  covers?: boolean;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}>;

/** Stays at the top of a list. The rows fade out under it. */
export function StickyHeader({ ground, covers = true, style, testID, children }: Props) {
  const edge = useMemo<GradientSpec>(
    () => ({
      linear: 'bottom',
      stops: [
        [0, ground, 1],
        [1, ground, 0],
      ],
    }),
    [ground],
  );
  return (
    <View testID={testID}>
      <View style={[covers && { backgroundColor: ground }, style]}>{children}</View>
      <Gradient spec={edge} pointerEvents="none" style={[styles.edge, !covers && styles.clear]} />
    </View>
  );
}

const styles = StyleSheet.create({ edge: { height: 12 }, clear: { opacity: 0 } });
