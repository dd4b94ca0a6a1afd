import { Pressable, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { UPRIGHT_TEXT_CAP } from '@/core/home/hero-fit';
import type { CalendarMonthView } from '@/core/stage/calendar';
import { monthNameSize } from '@/core/stage/calendar-motion';
import { FitText } from '@/src/platform/fit-text';
import { useFontScale } from '@/src/platform/font-scale';
import { useI18n } from '@/src/ui/i18n';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { color, font, stageEdge, tabular } from '@/src/ui/theme';
import { StageText } from '../pieces';
import type { Shift } from '../world-frame';
import { MonthPart, type MonthSlide } from './pieces';

type Props = {
  month: Pick<CalendarMonthView, 'offset' | 'canGoBack' | 'canGoOn'>;
  name: string;
  sub: string;
  slide: MonthSlide;
  onGo: (offset: number) => void;
  tablet?: boolean;
  shift?: Shift;
  onHeight?: (height: number) => void;
  /** The room that the Moon takes: at the end of the lines and in height. `room` is left for the month's name. */
  moonRoom?: { end: number; above: number; room: number };
  testID?: string;
};

/** The month's name with its year, and the buttons to other months. */
export function MonthHeading(props: Props) {
  const { month, name, sub, slide, onGo, tablet = false, shift, onHeight, moonRoom, testID } = props;
  const { offset, canGoBack, canGoOn } = month;
  const { t } = useI18n();
  const scale = Math.min(useFontScale(), UPRIGHT_TEXT_CAP);
  const largest = tablet ? 52 : 38;
  const size = moonRoom ? monthNameSize(name, largest, moonRoom.room, scale) : largest;
  const key = [styles.key, tablet && styles.largeKey];
  return (
    <View testID={testID} onLayout={({ nativeEvent }) => onHeight?.(nativeEvent.layout.height)}>
      <View testID="calendar.heading.top" style={{ minHeight: moonRoom?.above, paddingEnd: moonRoom?.end }}>
        <MonthPart shift={shift} depth={1} style={styles.keyRow}>
          {offset === 0 ? (
            <StageText style={key}>{t('home.calendar.thisMonth').toUpperCase()}</StageText>
          ) : (
            <Pressable
              testID="calendar.today"
              role="button"
              aria-label={t('calendar.backToToday')}
              hitSlop={{ top: 9, bottom: 9, left: 4, right: 8 }}
              onPress={() => onGo(0)}
              style={({ pressed }) => [styles.today, pressed && styles.pressed]}
            >
              <Icon name="chevronLeft" size={14} color={color.cream} />
              <StageText style={[key, styles.todayText]}>{t('calendar.backToToday').toUpperCase()}</StageText>
            </Pressable>
          )}
        </MonthPart>
        <MonthPart shift={shift} depth={3}>
          <Animated.View style={slide}>
            <StageText
              role="heading"
              accessibilityLiveRegion="polite"
              numberOfLines={1}
              style={[styles.name, { fontSize: size, lineHeight: Math.round(size * 1.09) }]}
            >
              {name}
            </StageText>
          </Animated.View>
        </MonthPart>
      </View>
      <MonthPart shift={shift} depth={2} style={styles.subRow}>
        <Animated.View style={[styles.sub, slide]}>
          <FitText
            least={0.7}
            scaleCap={UPRIGHT_TEXT_CAP}
            style={[styles.subText, tablet && styles.largeSub]}
          >
            {sub}
          </FitText>
        </Animated.View>
        <Arrow
          testID="calendar.prev"
          icon="chevronLeft"
          label={t('calendar.prevMonth')}
          onPress={canGoBack ? () => onGo(offset - 1) : null}
        />
        <Arrow
          testID="calendar.next"
          icon="chevronRight"
          label={t('calendar.nextMonth')}
          onPress={canGoOn ? () => onGo(offset + 1) : null}
        />
      </MonthPart>
    </View>
  );
}

type ArrowProps = { testID: string; icon: IconName; label: string; onPress: (() => void) | null };

const Arrow = ({ testID, icon, label, onPress }: ArrowProps) => (
  <Pressable
    testID={testID}
    role="button"
    aria-label={label}
    aria-disabled={!onPress}
    disabled={!onPress}
    hitSlop={3}
    onPress={onPress}
    style={({ pressed }) => [styles.arrow, pressed && styles.arrowPressed, !onPress && styles.closed]}
  >
    <Icon name={icon} size={20} color={color.cream} />
  </Pressable>
);

const styles = StyleSheet.create({
  keyRow: { minHeight: 26, flexDirection: 'row', alignItems: 'center' },
  key: { fontFamily: font.caps, fontSize: 11, lineHeight: 15, letterSpacing: 2.6, color: color.cream2 },
  largeKey: { fontSize: 12, lineHeight: 17, letterSpacing: 3 },
  today: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingStart: 7,
    paddingEnd: 12,
    paddingVertical: 4,
    borderWidth: 1,
    borderColor: color.glassEdge,
    borderRadius: 99,
    backgroundColor: 'rgba(4, 16, 26, 0.55)',
  },
  todayText: { color: color.cream, letterSpacing: 1.6 },
  pressed: { opacity: 0.7 },
  name: { fontFamily: font.title },
  subRow: { minHeight: 38, flexDirection: 'row', alignItems: 'center', gap: 10 },
  sub: { flex: 1 },
  subText: {
    ...stageEdge,
    ...tabular,
    fontFamily: font.text,
    fontSize: 16,
    lineHeight: 21,
    color: color.cream2,
  },
  largeSub: { fontSize: 18, lineHeight: 24 },
  arrow: {
    width: 38,
    height: 38,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: color.glassEdge,
    borderRadius: 19,
    backgroundColor: 'rgba(4, 16, 26, 0.4)',
  },
  arrowPressed: { backgroundColor: 'rgba(4, 16, 26, 0.85)' },
  closed: { opacity: 0.3 },
});
