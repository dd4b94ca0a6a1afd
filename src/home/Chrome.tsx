import { Image } from 'expo-image';
import { type ComponentProps, memo } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { CHROME_USUAL } from '@/core/home/hero-fit';
import type { HijriParts } from '@/core/text/i18n';
import { Text } from '@/src/platform/text';
import { Gradient, type GradientSpec } from '@/src/ui/Gradient';
import { useLayout } from '@/src/ui/layout';
import { chromeEdge, color, font, tabular } from '@/src/ui/theme';

// The top of the home: the app's name and today's dates.

/** The room that the chrome takes below the status bar. */
export const CHROME_HEIGHT = 56;
/** Top edge of the open deck below the status bar: it leaves the chrome in view. */
export const DECK_OPEN_TOP = 62;

/** Keeps the dates off the edge of a window without a status bar. */
const LEAST_TOP = 8;

/** How far the phone's text size enlarges the chrome. */
const MAX_FONT_SCALE = 1.25;
const MARK = 30;

export type ChromeDates = { hijri: HijriParts; gregorian: string };

type Props = {
  dates: ChromeDates;
  tablet?: boolean;
  style?: ComponentProps<typeof Animated.View>['style'];
  onHeight?: (height: number) => void;
};

/** The app's name and today's dates, at the top of the home. */
export const Chrome = memo(function Chrome({ dates, tablet = false, style, onHeight }: Props) {
  const { hijri, gregorian } = dates;
  const { top, left, right } = useSafeAreaInsets();
  const { day, ordinal, month, year } = hijri;
  const place = { top: Math.max(top, LEAST_TOP), paddingLeft: 16 + left, paddingRight: 18 + right };
  return (
    <Animated.View
      pointerEvents="none"
      onLayout={({ nativeEvent: { layout } }) => onHeight?.(layout.height)}
      style={[styles.chrome, place, style]}
    >
      <View style={styles.brand}>
        <Image
          source={require('@/src/assets/app/velmo-mark.png')}
          cachePolicy="memory"
          aria-hidden
          style={styles.mark}
        />
        <Text maxFontSizeMultiplier={MAX_FONT_SCALE} style={styles.word}>
          VELMO
        </Text>
      </View>
      <View
        accessible
        role="group"
        aria-label={`${day}${ordinal} ${month} ${year}. ${gregorian}`}
        style={styles.dates}
      >
        <View aria-hidden style={styles.hijriLine}>
          <Text maxFontSizeMultiplier={MAX_FONT_SCALE} style={[styles.hijri, tablet && styles.hijriTablet]}>
            {day}
          </Text>
          {ordinal !== '' && (
            <Text maxFontSizeMultiplier={MAX_FONT_SCALE} style={styles.ordinal}>
              {ordinal}
            </Text>
          )}
          <Text
            maxFontSizeMultiplier={MAX_FONT_SCALE}
            numberOfLines={1}
            style={[styles.hijri, styles.month, tablet && styles.hijriTablet]}
          >
            {`${month} ${year}`}
          </Text>
        </View>
        <Text
          aria-hidden
          maxFontSizeMultiplier={MAX_FONT_SCALE}
          numberOfLines={1}
          style={[styles.gregorian, tablet && styles.gregorianTablet]}
        >
          {gregorian}
        </Text>
      </View>
    </Animated.View>
  );
});

const FADE: GradientSpec = {
  linear: 180,
  stops: [
    [0, '#03101a', 0.82],
    [0.5, '#03101a', 0.42],
    [1, '#03101a', 0],
  ],
};

/** Keeps the chrome readable over bright worlds. On a low screen their words begin right below it. */
export function TopFade() {
  const { top } = useSafeAreaInsets();
  const { compact } = useLayout();
  const height = top + (compact ? CHROME_HEIGHT : 120);
  return <Gradient spec={FADE} pointerEvents="none" style={[styles.fade, { height }]} />;
}

const styles = StyleSheet.create({
  chrome: {
    position: 'absolute',
    left: 0,
    right: 0,
    minHeight: CHROME_USUAL,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 16,
  },
  // Where a long date needs the room, the name wraps out of sight and leaves the mark.
  brand: {
    flexShrink: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: 8,
    height: MARK,
    overflow: 'hidden',
  },
  mark: { width: MARK, height: MARK },
  word: {
    ...chromeEdge,
    fontFamily: font.word,
    fontSize: 17,
    lineHeight: 22,
    letterSpacing: 3.2,
    color: color.cream,
  },
  dates: { maxWidth: '86%', alignItems: 'flex-end' },
  hijriLine: { flexDirection: 'row', maxWidth: '100%' },
  hijri: {
    ...chromeEdge,
    ...tabular,
    fontFamily: font.textStrong,
    fontSize: 17,
    lineHeight: 21,
    color: color.cream,
  },
  month: { flexShrink: 1, marginStart: 5 },
  ordinal: {
    ...chromeEdge,
    fontFamily: font.textStrong,
    fontSize: 11,
    lineHeight: 14,
    color: color.cream,
  },
  gregorian: {
    ...chromeEdge,
    ...tabular,
    fontFamily: font.text,
    fontSize: 14,
    lineHeight: 18,
    color: color.gregorian,
  },
  hijriTablet: { fontSize: 21, lineHeight: 26 },
  gregorianTablet: { fontSize: 17, lineHeight: 21 },
  fade: { position: 'absolute', top: 0, left: 0, right: 0 },
});
