import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Gradient, type GradientSpec } from './Gradient';
import { color } from './theme';

const edge = (ground: string): GradientSpec => ({
  linear: 'top',
  stops: [
    [0, ground, 1],
    [1, ground, 0],
  ],
});
const EDGES = {
  night: edge(color.night),
  /** Of sheets, and of the foot of a dimmed scene. */
  deep: edge(color.glassQuranSolid),
};

type Props = { on: keyof typeof EDGES; style?: StyleProp<ViewStyle>; children?: ReactNode };

/** Stands under a list, which sinks into its ground there rather than being cut off. */
export const Foot = ({ on, style, children }: Props) => (
  <View style={style}>
    <Gradient spec={EDGES[on]} pointerEvents="none" style={styles.edge} />
    {children}
  </View>
);

const styles = StyleSheet.create({
  edge: { position: 'absolute', left: 0, right: 0, bottom: '100%', height: 24 },
});
