import { useEffect, useRef } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, View } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { type DockPlace, type DockView, dockCursor, nextDockSpeed, playPress } from '@/core/player/dock-view';
import { FitText } from '@/src/platform/fit-text';
import { useFocusWithin } from '@/src/platform/focus';
import { Text } from '@/src/platform/text';
import { quran } from '@/src/player/quran';
import { settings } from '@/src/state/settings';
import { useReducedMotion } from '@/src/ui/display';
import { useI18n } from '@/src/ui/i18n';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color, font, tabular } from '@/src/ui/theme';

const PULSE_MS = 800;

export function PlayButton({ view, place, size }: { view: DockView; place: DockPlace; size: number }) {
  const pulse = usePulse(view.gap);
  const ring = useAnimatedStyle(() => ({ opacity: pulse.value }));
  const press = () => {
    const action = playPress(quran.read().player, place);
    if (action === 'play') quran.play(place.surah, dockCursor(place));
    else if (action) quran[action]();
  };
  return (
    <Tap
      testID="dock.play"
      aria-label={view.play.label}
      onPress={press}
      style={[styles.play, { width: size, height: size, borderRadius: size / 2 }]}
      pressedStyle={styles.pressed}
    >
      <Animated.View
        style={[styles.ring, { borderRadius: size, width: size + 18, height: size + 18 }, ring]}
      />
      <Animated.View style={[styles.fill, { borderRadius: size / 2 }, ring]} />
      <View>
        {view.isLoading ? (
          <ActivityIndicator size="small" color={color.night} />
        ) : (
          <Icon name={view.play.icon} size={size === 56 ? 24 : 20} color={color.night} />
        )}
      </View>
    </Tap>
  );
}

/** Pulses during a silence, when it is the user's turn to recite. */
function usePulse(on: boolean) {
  const reducedMotion = useReducedMotion();
  const pulse = useSharedValue(0);
  useEffect(() => {
    if (!on) pulse.value = 0;
    else if (reducedMotion) pulse.value = 1;
    else
      pulse.value = withRepeat(
        withTiming(1, { duration: PULSE_MS, easing: Easing.inOut(Easing.ease) }),
        -1,
        true,
      );
  }, [pulse, on, reducedMotion]);
  return pulse;
}

export function RetryButton() {
  const { t } = useI18n();
  return (
    <Tap testID="dock.retry" onPress={quran.retryNext} style={styles.retry} pressedStyle={styles.pressed}>
      <Text style={[text.label, styles.again]}>{t('quran.next.retry')}</Text>
    </Tap>
  );
}

type RoundProps = { icon: IconName; label: string; onPress: () => void };

/** Uses Pressable, because `Tap` ignores fast presses: to skip five ayahs, the user presses five times. */
export const DockButton = ({ icon, label, onPress }: RoundProps) => (
  <Pressable
    role="button"
    testID={`dock.${icon}`}
    aria-label={label}
    onPress={onPress}
    style={({ pressed }) => [styles.round, pressed && styles.pressed]}
  >
    <Icon name={icon} size={22} color={color.cream} />
  </Pressable>
);

/** Changes the dock's form. Takes the focus if it `replaces` the button that was pressed for that. */
export function FormButton({ replaces, ...button }: RoundProps & { replaces: boolean }) {
  const place = useRef<View>(null);
  useFocusWithin(place, replaces);
  return (
    <View ref={place} collapsable={false}>
      <DockButton {...button} />
    </View>
  );
}

export const SpeedButton = ({ on, text: words, label }: DockView['speed']) => (
  <Pressable
    role="button"
    testID="dock.speed"
    aria-label={label}
    onPress={() => quran.setRate(nextDockSpeed(settings.read().quran.player.rate))}
    style={({ pressed }) => [styles.round, pressed && styles.pressed]}
  >
    <FitText style={[text.figure, on && { color: color.aqua }]}>{words}</FitText>
  </Pressable>
);

export const RepeatButton = ({ on, badge, label, onPress }: DockView['repeat'] & { onPress: () => void }) => (
  <Tap
    testID="dock.repeat"
    aria-label={label}
    onPress={onPress}
    style={styles.round}
    pressedStyle={styles.pressed}
  >
    <Icon name="repeat" size={22} color={on ? color.aqua : color.cream} />
    {badge !== '' && <Text style={styles.badge}>{badge}</Text>}
  </Tap>
);

type PillProps = {
  icon: IconName;
  words: string;
  label: string;
  onPress: () => void;
  gold?: boolean;
  /** Puts the icon after the words. */
  last?: boolean;
};

export function PillButton({ icon, words, label, onPress, gold = false, last = false }: PillProps) {
  const tint = gold ? color.gold : color.cream2;
  return (
    <Tap
      testID={`dock.${icon}`}
      aria-label={label}
      onPress={onPress}
      style={[styles.pill, last && { flexDirection: 'row-reverse' }, gold && { borderColor: color.gold }]}
      pressedStyle={styles.pressed}
    >
      <Icon name={icon} size={14} color={tint} />
      <Text numberOfLines={1} maxFontSizeMultiplier={1.1} style={[styles.pillWords, { color: tint }]}>
        {words}
      </Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  pressed: { opacity: 0.65 },
  play: { alignItems: 'center', justifyContent: 'center', backgroundColor: color.aqua },
  ring: { position: 'absolute', backgroundColor: 'rgba(245, 194, 124, 0.3)' },
  fill: { position: 'absolute', inset: 0, backgroundColor: color.gold },
  retry: { minHeight: 44, justifyContent: 'center', paddingHorizontal: 8 },
  again: { letterSpacing: 0.5, color: color.aqua },
  round: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  badge: {
    ...tabular,
    position: 'absolute',
    top: 3,
    right: 3,
    fontFamily: font.numeral,
    fontSize: 13,
    lineHeight: 15,
    color: color.aqua,
  },
  pill: {
    height: 44,
    flexGrow: 1,
    maxWidth: 120,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    paddingHorizontal: 4,
    borderRadius: 22,
    borderWidth: 1,
    borderColor: color.glassEdge,
  },
  pillWords: { fontFamily: font.ui, fontSize: 12, letterSpacing: 0.3, textTransform: 'uppercase' },
});
