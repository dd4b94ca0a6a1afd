import { type ReactNode, useRef } from 'react';
import { Pressable, type ScrollViewProps, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { type AnimatedRef, useAnimatedStyle } from 'react-native-reanimated';
import { sheetAt } from '@/core/home/deck-pull';
import type { HomeSheetHandle } from '@/src/home/use-home-sheet';
import { EDGE_FADE } from '@/src/platform/fade-length';
import { fadingEdgeProps } from '@/src/platform/fading-edges';
import { useFocusWithin } from '@/src/platform/focus';
import { inertProps } from '@/src/platform/inert';
import { PanAwareScroll } from '@/src/platform/pan-aware-scroll';
import { Gradient, type GradientSpec } from '@/src/ui/Gradient';
import { useI18n } from '@/src/ui/i18n';
import { useSides } from '@/src/ui/layout';
import { color, radius } from '@/src/ui/theme';
import { UserTextSize } from '@/src/ui/UserTextSize';

/** Side inset of the deck's body. */
export const DECK_PAD = 18;
/** The closed deck lies this far below the screen. */
export const DECK_HIDDEN = 6;
/** Height of the bar above the body, by which the deck is pulled down and closed. */
export const DECK_BAR = 24;

type Props = {
  sheet: HomeSheetHandle;
  body: AnimatedRef<Animated.ScrollView>;
  /** Top edge of the open deck, and the height of the screen. */
  top: number;
  height: number;
  /** The free room below the scrolling content. */
  foot: number;
  /** More props for the body's list, such as those by which the bars know what lies under them. */
  scroll?: ScrollViewProps;
  children: ReactNode;
};

/** The cards that are pulled up over the stage. Must lie inside the view that has the sheet's `pull` gesture. */
export function Deck({ sheet, body, top, height, foot, scroll, children }: Props) {
  const i18n = useI18n();
  const { lift, pull, raised, close } = sheet;
  const { left, right } = useSides().column;
  const deck = useRef<View>(null);
  useFocusWithin(deck, raised, i18n.t('home.deck.handle'));
  const place = useAnimatedStyle(() => ({ transform: [{ translateY: -lift.value }] }));
  // A touch on the moving deck only stops it. Without this the browser would scroll the body and press its cards.
  const range = height + DECK_HIDDEN - top;
  const bodyTouches = useAnimatedStyle(() => ({
    pointerEvents: sheetAt(lift.value, range) === 'between' ? 'none' : 'auto',
  }));
  return (
    <Animated.View
      testID="home.sheet"
      pointerEvents="box-none"
      style={[styles.place, { top: height + DECK_HIDDEN, height: height - top }, place]}
    >
      <View ref={deck} testID="home.deck" {...inertProps(!raised)} style={styles.deck}>
        <Gradient spec={GROUND} pointerEvents="none" style={StyleSheet.absoluteFill} />
        <Pressable
          role="button"
          aria-label={i18n.t('home.deck.close')}
          hitSlop={{ top: 10, bottom: 12 }}
          onPress={close}
          style={styles.bar}
        >
          <View style={styles.grip} />
        </Pressable>
        <Animated.View style={[styles.body, bodyTouches]}>
          <PanAwareScroll pans={[pull]} dragsPastEnd="top">
            <Animated.ScrollView
              ref={body}
              testID="home.deck.body"
              {...scroll}
              scrollEnabled={raised}
              bounces={false}
              overScrollMode="never"
              showsVerticalScrollIndicator={false}
              {...fadingEdgeProps('top', styles.body)}
              contentContainerStyle={{
                paddingTop: EDGE_FADE,
                paddingLeft: DECK_PAD + left,
                paddingRight: DECK_PAD + right,
                paddingBottom: foot + 30,
              }}
            >
              <UserTextSize>{children}</UserTextSize>
            </Animated.ScrollView>
          </PanAwareScroll>
        </Animated.View>
      </View>
    </Animated.View>
  );
}

const GROUND: GradientSpec = {
  linear: 180,
  stops: [
    [0, '#0d2a3b'],
    [0.28, '#081d2b'],
    [1, color.night],
  ],
};

const styles = StyleSheet.create({
  place: { position: 'absolute', left: 0, right: 0, willChange: 'transform' } as ViewStyle,
  deck: {
    flex: 1,
    overflow: 'hidden',
    borderTopLeftRadius: radius.card,
    borderTopRightRadius: radius.card,
    borderWidth: 1,
    borderBottomWidth: 0,
    borderColor: color.glassEdge,
  },
  bar: { height: DECK_BAR, width: 160, alignSelf: 'center', alignItems: 'center', justifyContent: 'center' },
  grip: { width: 40, height: 4, borderRadius: 2, backgroundColor: color.cream3, opacity: 0.6 },
  body: { flex: 1 },
});
