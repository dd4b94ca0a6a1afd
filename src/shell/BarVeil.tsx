import { StyleSheet } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { barVeilHeight, miniOverTabs } from '@/core/shell/tabs';
import { useBarsBeside, useMiniPlayerVisible } from '@/src/player/mini-room';
import { useBarSolid } from '@/src/state/bar-scrim';
import { paneList } from '@/src/state/pane-list';
import { useReducedMotion } from '@/src/ui/display';
import { fadeStyle } from '@/src/ui/fade-style';
import { Gradient, type GradientSpec } from '@/src/ui/Gradient';
import { useLayout } from '@/src/ui/layout';
import { color } from '@/src/ui/theme';

export const BAR_FADE_MS = 180;

/** Darkens the ground behind the bars while content lies under them, and keeps touches from what it hides. */
export function BarVeil({ bare }: { bare: boolean }) {
  const solid = useBarSolid();
  const reducedMotion = useReducedMotion();
  const list = paneList.use();
  const { width } = useLayout();
  const { bottom } = useSafeAreaInsets();
  const height = barVeilHeight(bottom, miniOverTabs(useMiniPlayerVisible(bare), list), useBarsBeside());
  return (
    <Animated.View
      testID="capsule.veil"
      style={[
        styles.veil,
        {
          height,
          right: list === null ? 0 : Math.max(0, width - list),
          pointerEvents: solid ? 'auto' : 'none',
        },
        fadeStyle(solid, reducedMotion ? 0 : BAR_FADE_MS),
      ]}
    >
      <Gradient spec={EDGE} pointerEvents="none" style={styles.edge} />
    </Animated.View>
  );
}

/** Fades the content out instead of cutting it off. */
const EDGE: GradientSpec = {
  linear: 'top',
  stops: [
    [0, color.night, 1],
    [0.5, color.night, 0.6],
    [1, color.night, 0],
  ],
};

const styles = StyleSheet.create({
  edge: { position: 'absolute', left: 0, right: 0, bottom: '100%', height: 64 },
  veil: { position: 'absolute', left: 0, bottom: 0, backgroundColor: color.night },
});
