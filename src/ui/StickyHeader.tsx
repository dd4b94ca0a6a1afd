import { type PropsWithChildren, useMemo } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Gradient, type GradientSpec } from './Gradient';

type Props = PropsWithChildren<{ ground: string; style?: StyleProp<ViewStyle>; testID?: string }>;

/** Stays at the top of a list. The rows fade out under it. */
export function StickyHeader({ ground, style, testID, children }: Props) {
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
      <View style={[{ backgroundColor: ground }, style]}>{children}</View>
      <Gradient spec={edge} pointerEvents="none" style={styles.edge} />
    </View>
  );
}

const styles = StyleSheet.create({ edge: { height: 12 } });
