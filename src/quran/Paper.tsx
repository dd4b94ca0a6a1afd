import { StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { Gradient, type GradientSpec } from '@/src/ui/Gradient';
import { ink } from './inks';

const GLOW: GradientSpec = {
  radial: { at: [0.5, 0.4], radius: [1, 0.7] },
  stops: [
    [0, '#0d2a3b'],
    [0.55, '#081c29'],
    [1, '#040f17'],
  ],
};

/** The ground of the reading views. */
export const Paper = () => (
  <View style={styles.paper}>
    <Gradient spec={GLOW} />
  </View>
);

/** A bookmark's ribbon, with its notch below. */
export const Ribbon = ({ width, height, fill }: { width: number; height: number; fill: string }) => (
  <Svg width={width} height={height} viewBox="0 0 10 100" preserveAspectRatio="none">
    <Path d="M0 0H10V100L5 78 0 100Z" fill={fill} />
  </Svg>
);

const styles = StyleSheet.create({
  paper: { ...StyleSheet.absoluteFill, pointerEvents: 'none', backgroundColor: ink.paper },
});
