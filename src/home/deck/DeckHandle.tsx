import { Pressable, StyleSheet } from 'react-native';
import Animated, { interpolate, useAnimatedStyle } from 'react-native-reanimated';
import type { HomeSheetHandle } from '@/src/home/use-home-sheet';
import { useI18n } from '@/src/ui/i18n';
import { color } from '@/src/ui/theme';

const HEIGHT = 28;
/** How far the handle reaches above `bottom`. The rail ends there. */
const ABOVE = 10;

type Props = {
  sheet: HomeSheetHandle;
  /** How far the deck can go, in px. */
  range: number;
  /** Its distance from the bottom of the screen. */
  bottom: number;
};

/** The handle that pulls the deck up, or opens it with a tap. */
export function DeckHandle({ sheet: { lift, open }, range, bottom }: Props) {
  const { t } = useI18n();
  const shown = useAnimatedStyle(() => ({
    opacity: interpolate(lift.value, [0, range / 4], [1, 0], 'clamp'),
  }));
  return (
    <Animated.View style={[styles.place, { bottom: bottom + ABOVE - HEIGHT }, shown]}>
      <Pressable
        testID="home.deck.handle"
        role="button"
        aria-label={t('home.deck.handle')}
        accessibilityHint={t('home.deck.open')}
        hitSlop={{ top: 6, bottom: 10, left: 10, right: 10 }}
        onPress={open}
        style={styles.handle}
      >
        <Animated.View style={styles.bar} />
      </Pressable>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  place: { position: 'absolute', alignSelf: 'center' },
  handle: { width: 120, height: HEIGHT, alignItems: 'center', paddingTop: ABOVE - 2 },
  bar: { width: 40, height: 4, borderRadius: 2, backgroundColor: color.cream, opacity: 0.7 },
});
