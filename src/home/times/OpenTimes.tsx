import { startTransition, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { Pressable, StyleSheet, View, type ViewStyle } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated, { interpolate, type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import type { DayPage } from '@/core/home/day-pages';
import { timesColumns } from '@/core/home/times-columns';
import { TIMES_TEXT_SCALE, type TimesFrame, UNFOLD_MS } from '@/core/home/times-panel';
import { announce } from '@/src/platform/announce';
import { useFocusWithin } from '@/src/platform/focus';
import { useFontScale } from '@/src/platform/font-scale';
import { useTextScale } from '@/src/ui/display';
import { useI18n } from '@/src/ui/i18n';
import { useLayout, useSides } from '@/src/ui/layout';
import { color, radius } from '@/src/ui/theme';
import { useLayoutOnChange } from '@/src/ui/use-on-change';
import { useStableCallbacks } from '@/src/ui/use-stable-callbacks';
import { DayList, dayStyle } from './DayList';
import { LIST_PAD, PANEL, SOUND_ROOM, type TimesHandlers, type TimesPanel, type TimesTexts } from './panel';
import { SlidingRow } from './SlidingRow';
import { TimesFoot } from './TimesFoot';
import { ColumnHeadings, DayBar, DayDots, MasjidBlock, NoIqamah } from './TimesHead';
import { useTimesMotion } from './use-times-motion';

type Props = TimesTexts &
  TimesHandlers & {
    pages: readonly DayPage[];
    /** The day that is shown; 0 is today. */
    page: number;
    onPage: (page: number) => void;
    /** How far the panel is unfolded, from 0 to 1: the home unfolds and folds it. */
    progress: SharedValue<number>;
    frame: TimesFrame;
    reducedMotion: boolean;
  };

/** Between the panel and the screen's edges. */
const EDGE = 8;

/** The prayer times of seven days, unfolded over the home. */
export function OpenTimes({ pages, page, onPage, progress, frame, reducedMotion, ...given }: Props) {
  const i18n = useI18n();
  const { view, masjidLine, placeLine, sourceAmber, tablet, ...handlers } = given;
  const { full } = frame;
  const [tight, setTight] = useState(false);
  const onTight = useCallback(() => setTight(true), []);
  const compact = frame.compact || tight;
  useLayoutOnChange([frame.compact], () => setTight(false)); // a turned phone may have room again
  const stableHandlers = useStableCallbacks<Required<TimesHandlers>>({
    onFastAction: () => undefined,
    ...handlers,
  });
  const hasFastAction = !!handlers.onFastAction;
  const motion = useTimesMotion({
    page,
    count: pages.length,
    reducedMotion,
    progress,
    onPage: (to) => {
      onPage(to);
      announce(`${pages[to].label}, ${pages[to].dates}`);
    },
    onFold: stableHandlers.onFold,
  });
  const { position, width, height, offsets, head, days, showDay } = motion;
  const panelRef = useRef<View>(null);
  useFocusWithin(panelRef, true, pages[page]?.label);
  const columns = useColumns(pages, view.iqamahHeading ? 2 : 1, tablet, frame);
  const panel = useMemo<TimesPanel>(
    () => ({
      view,
      masjidLine,
      placeLine,
      sourceAmber,
      tablet,
      compact,
      columns,
      handlers: stableHandlers,
      hasFastAction,
      showDay,
    }),
    [
      view,
      masjidLine,
      placeLine,
      sourceAmber,
      tablet,
      compact,
      columns,
      stableHandlers,
      hasFastAction,
      showDay,
    ],
  );

  // Renders the other days after the panel has unfolded, so that it opens without delay. On a tablet they come at once,
  // since they decide the panel's height.
  const [hasAllDays, setHasAllDays] = useState(!full);
  useEffect(() => {
    const unfolded = setTimeout(() => startTransition(() => setHasAllDays(true)), UNFOLD_MS);
    return () => clearTimeout(unfolded);
  }, []);

  // The panel's visible part grows from its lower edge, while what it shows stays in place.
  const clip = useAnimatedStyle(() => ({
    opacity: interpolate(progress.value, [0, 0.55, 1], [0, 0.4, 1], 'clamp'),
    transform: [{ translateY: (1 - progress.value) * height.value }],
  }));
  const content = useAnimatedStyle(() => ({
    transform: [{ translateY: (progress.value - 1) * height.value }],
  }));

  const { left, right } = useSides().column;
  const place = { top: frame.top, bottom: frame.bottom, left: EDGE + left, right: EDGE + right };
  return (
    <View pointerEvents="box-none" style={[styles.frame, place]}>
      <Animated.View
        onLayout={({ nativeEvent: { layout } }) => {
          if (layout.height > 0) height.value = layout.height;
        }}
        style={[styles.clip, full ? styles.grows : styles.shrinks, { maxWidth: frame.maxWidth }, clip]}
      >
        <Animated.View
          ref={panelRef}
          testID="home.times"
          role="dialog"
          aria-modal
          aria-label={pages[page]?.label}
          style={[styles.panel, full ? styles.grows : styles.shrinks, content]}
        >
          <GestureDetector gesture={head}>
            <View>
              <Pressable
                role="button"
                aria-label={i18n.t('home.times.fold')}
                hitSlop={{ top: 8, bottom: 14 }}
                onPress={stableHandlers.onFold}
                style={styles.handle}
              >
                <View style={styles.grip} />
              </Pressable>
              {!compact && <MasjidBlock panel={panel} />}
              <DayBar panel={panel} page={page} position={position} />
              {!compact && <DayDots panel={panel} page={page} />}
              {!compact && <ColumnHeadings panel={panel} />}
            </View>
          </GestureDetector>
          {!compact && <NoIqamah panel={panel} />}
          <GestureDetector gesture={days}>
            <View style={full ? styles.grows : styles.shrinks}>
              <SlidingRow position={position} width={width} style={full ? styles.grows : styles.shrinks}>
                {pages.map((day) => {
                  const here = day.offset === page;
                  if (!hasAllDays && !here) return <View key={day.offset} style={dayStyle} />;
                  return (
                    <DayList
                      key={day.offset}
                      day={day}
                      isShown={here}
                      pan={days}
                      offsets={offsets}
                      panel={panel}
                      onTight={onTight}
                    />
                  );
                })}
              </SlidingRow>
            </View>
          </GestureDetector>
          {!compact && <TimesFoot panel={panel} testID="home.times.method" />}
        </Animated.View>
      </Animated.View>
    </View>
  );
}

/** The width that a row needs beside its names and times: the panel's edges and insets, and the adhan's icon. */
const ASIDE = 2 * (EDGE + 1 + LIST_PAD) + SOUND_ROOM;

function useColumns(
  pages: readonly DayPage[],
  times: 1 | 2,
  tablet: boolean,
  { maxWidth = Infinity }: TimesFrame,
) {
  const { width } = useLayout();
  const { left, right } = useSides().column;
  const scale = (useTextScale()(100) / 100) * Math.min(TIMES_TEXT_SCALE, useFontScale());
  const room = Math.min(width - left - right, maxWidth + 2 * EDGE) - ASIDE;
  const hour12 = pages.some(({ rows }) => rows.some(({ time }) => /\p{L}/u.test(time)));
  return useMemo(
    () => timesColumns({ room, hour12, times, scale, tablet }),
    [room, hour12, times, scale, tablet],
  );
}

const styles = StyleSheet.create({
  frame: { position: 'absolute', alignItems: 'center', justifyContent: 'center' },
  grows: { flex: 1 },
  shrinks: { flexShrink: 1 },
  clip: {
    width: '100%',
    overflow: 'hidden',
    borderRadius: radius.card,
    willChange: 'transform, opacity',
  } as ViewStyle,
  panel: {
    overflow: 'hidden',
    borderWidth: 1,
    borderRadius: radius.card,
    borderColor: color.glassEdge,
    backgroundColor: PANEL,
    willChange: 'transform',
  } as ViewStyle,
  handle: { width: 160, height: 22, alignSelf: 'center', alignItems: 'center', justifyContent: 'center' },
  grip: { width: 40, height: 4, borderRadius: 2, backgroundColor: color.cream3, opacity: 0.6 },
});
