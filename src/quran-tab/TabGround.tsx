import { Image } from 'expo-image';
import { StyleSheet, View } from 'react-native';
import { Gradient, type GradientSpec } from '@/src/ui/Gradient';

const GROUND: GradientSpec = {
  radial: { at: [0.5, 0], radius: [1.1, 0.55] },
  stops: [
    [0, '#123247'],
    [0.4, '#0a2231'],
    [1, '#05121c'],
  ],
};

/** The background of the tab: night water, with a faint logo. */
export const TabGround = () => (
  <View aria-hidden pointerEvents="none" style={styles.ground}>
    <Gradient spec={GROUND} style={StyleSheet.absoluteFill} />
    <Image source={require('../assets/app/velmo-mark.png')} style={styles.mark} />
  </View>
);

const styles = StyleSheet.create({
  ground: { ...StyleSheet.absoluteFill, overflow: 'hidden', backgroundColor: '#05121c' },
  mark: { position: 'absolute', top: -110, right: -150, width: 460, height: 460, opacity: 0.045 },
});
