import { type ComponentProps, type PropsWithChildren, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { UPRIGHT_TEXT_CAP } from '@/core/home/hero-fit';
import type { CalendarMonthView } from '@/core/stage/calendar';
import { FitText } from '@/src/platform/fit-text';
import { useFontScale } from '@/src/platform/font-scale';
import { useTextScale } from '@/src/ui/display';
import { fadeStyle } from '@/src/ui/fade-style';
import { Gradient, type GradientSpec } from '@/src/ui/Gradient';
import { PrayerIcon } from '@/src/ui/icons/Icon';
import { color, font, stageEdge } from '@/src/ui/theme';
import { StageText } from '../pieces';
import { type Shift, UnderStageTurn, useWorldScroll } from '../world-frame';
import { MonthPart, type MonthSlide } from './pieces';

type Props = {
  month: Pick<CalendarMonthView, 'title' | 'offset' | 'events' | 'eventsLabel'>;
  slide: MonthSlide;
  tablet?: boolean;
  shift?: Shift;
  /** The list takes the rest of its column, and scrolls there. */
  scrolls?: boolean;
  style?: ComponentProps<typeof MonthPart>['style'];
  onEventHeight?: (height: number) => void;
};

/** The month's events. */
export function MonthEvents({ scrolls = false, style, ...props }: Props) {
  const [hasTitleRoom, setHasTitleRoom] = useState(false);
  const rows = <Rows {...props} hasTitle={!scrolls || hasTitleRoom} />;
  return (
    <MonthPart
      shift={props.shift}
      depth={2}
      testID="calendar.events"
      onLayout={({ nativeEvent }) => setHasTitleRoom(nativeEvent.layout.height >= MIN_TITLE_HEIGHT)}
      style={[scrolls && styles.fills, style]}
    >
      {scrolls ? <ScrollingEvents key={props.month.title}>{rows}</ScrollingEvents> : rows}
    </MonthPart>
  );
}

/** In a list lower than this, a title would push the first event out of sight. */
const MIN_TITLE_HEIGHT = 96;

type RowsProps = Omit<Props, 'scrolls' | 'style'> & { hasTitle: boolean };

function Rows({ month, slide, tablet, hasTitle, onEventHeight }: RowsProps) {
  const scale = useTextScale();
  const size = scale(tablet ? 19 : 17);
  const line = Math.round(size * 1.3);
  const height = line * Math.min(useFontScale(), UPRIGHT_TEXT_CAP);
  const { offset, events, eventsLabel } = month;
  return (
    <Animated.View style={slide}>
      {hasTitle && offset !== 0 && events.length > 0 && (
        <StageText style={styles.label}>{eventsLabel}</StageText>
      )}
      {events.map(({ id, title, detail }, at) => (
        <View
          key={`${id} ${detail}`}
          testID={at === 0 ? 'home.calendar.event' : undefined}
          onLayout={at === 0 ? ({ nativeEvent }) => onEventHeight?.(nativeEvent.layout.height) : undefined}
          style={styles.event}
        >
          <PrayerIcon name={id === 'jumuah' ? 'taraweeh' : 'qiyam'} width={28} color={color.gold} />
          <View style={styles.words}>
            {/* In the world each takes the same room. */}
            <View style={{ minHeight: height }}>
              <FitText
                lines={onEventHeight ? 1 : 2}
                least={0.7}
                scaleCap={UPRIGHT_TEXT_CAP}
                style={[styles.title, { fontSize: size, lineHeight: line }]}
              >
                {title}
              </FitText>
            </View>
            <StageText numberOfLines={1} style={[styles.detail, tablet && styles.largeDetail]}>
              {detail}
            </StageText>
          </View>
        </View>
      ))}
    </Animated.View>
  );
}

/** Lets the events scroll. The list fades out at its end while there are more. */
function ScrollingEvents({ children }: PropsWithChildren) {
  const [hasMore, setHasMore] = useState(false);
  const scroll = useWorldScroll('calendar', 0, (below) => setHasMore(below > MIN_MORE));
  return (
    <>
      <UnderStageTurn>
        <ScrollView
          testID="calendar.events.scroll"
          showsVerticalScrollIndicator={false}
          bounces={false}
          overScrollMode="never"
          {...scroll}
        >
          {children}
        </ScrollView>
      </UnderStageTurn>
      <Animated.View
        testID="calendar.events.fade"
        pointerEvents="none"
        style={[styles.fade, fadeStyle(hasMore, 160)]}
      >
        <Gradient spec={FADE} />
      </Animated.View>
    </>
  );
}

/** With fewer px than this left below, there are no more events to scroll to. */
const MIN_MORE = 4;
const FADE: GradientSpec = {
  linear: 'bottom',
  stops: [
    [0, '#04101a', 0],
    [1, '#04101a', 1],
  ],
};

const styles = StyleSheet.create({
  fills: { flex: 1 },
  label: {
    marginTop: 6,
    marginBottom: 6,
    fontFamily: font.caps,
    fontSize: 11,
    lineHeight: 15,
    letterSpacing: 2.2,
    color: color.cream3,
  },
  event: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingVertical: 10,
    borderTopWidth: 1,
    borderColor: 'rgba(246, 236, 216, 0.12)',
  },
  words: { flex: 1 },
  title: { ...stageEdge, fontFamily: font.textStrong, color: color.cream },
  detail: { fontFamily: font.text, fontSize: 14, lineHeight: 18, color: color.cream3 },
  largeDetail: { fontSize: 15, lineHeight: 20 },
  fade: { position: 'absolute', left: 0, right: 0, bottom: 0, height: 38 },
});
