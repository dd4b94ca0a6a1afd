import { memo } from 'react';
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated from 'react-native-reanimated';
import type { CalendarMark } from '@/core/companion/calendar-marks';
import type { CivilDate } from '@/core/prayer/civil-date';
import type { CalendarCell, CalendarMonthView } from '@/core/stage/calendar';
import { WEEK_GAP } from '@/core/stage/calendar-fit';
import { civilDay } from '@/core/stage/month-words';
import { Text } from '@/src/platform/text';
import { selectedProps } from '@/src/platform/toggle-props';
import { color, font, tabular } from '@/src/ui/theme';
import { StageText } from '../pieces';
import type { Shift } from '../world-frame';
import { CellMarks } from './CellMarks';
import { MonthPart, type MonthSlide } from './pieces';

type Props = {
  month: Pick<CalendarMonthView, 'weekdays' | 'cells'>;
  /** The height of a day. */
  cell: number;
  slide: MonthSlide;
  peek: CivilDate | null;
  onDate: (date: CivilDate) => void;
  /** How a screen reader reads out a day, and what a press on it does. */
  labelOf: (cell: CalendarCell) => string;
  hint: string;
  marks?: Readonly<Record<CivilDate, CalendarMark>>;
  /** Low days have both dates in one line. */
  inline?: boolean;
  big?: boolean;
  tablet?: boolean;
  shift?: Shift;
  style?: StyleProp<ViewStyle>;
  onWeekdaysHeight?: (height: number) => void;
};

/** The weeks of a month, day by day. */
export function MonthGrid(props: Props) {
  const { month, cell, slide, peek, onDate, labelOf, hint, marks, shift, style, onWeekdaysHeight } = props;
  const { inline = false, big = false, tablet = false } = props;
  const look = inline ? 'inline' : big ? 'big' : cell < CELL_ROOMY ? 'tight' : 'roomy';
  const weeks = Array.from({ length: month.cells.length / 7 }, (_, week) =>
    month.cells.slice(week * 7, week * 7 + 7),
  );
  return (
    <MonthPart shift={shift} depth={1} style={style}>
      <View
        testID="home.calendar.weekdays"
        aria-hidden
        onLayout={({ nativeEvent }) => onWeekdaysHeight?.(nativeEvent.layout.height)}
        style={styles.week}
      >
        {month.weekdays.map((day) => (
          <StageText key={day} style={[styles.weekday, tablet && styles.largeWeekday]}>
            {day.slice(0, 1)}
          </StageText>
        ))}
      </View>
      <View testID="calendar.grid" style={[styles.grid, { height: weeks.length * (cell + WEEK_GAP) + 1 }]}>
        <Animated.View testID="home.calendar.weeks" style={[styles.weeks, slide]}>
          {weeks.map((days) => (
            <View key={days[0].date} style={[styles.week, { height: cell + WEEK_GAP }]}>
              {days.map((day, at) => (
                <Day
                  key={day.date}
                  day={day}
                  look={look}
                  hasRule={at < 6}
                  peeked={day.date === peek}
                  label={labelOf(day)}
                  hint={hint}
                  mark={day.classes.includes('out') ? undefined : marks?.[day.date]}
                  onPress={onDate}
                />
              ))}
            </View>
          ))}
        </Animated.View>
      </View>
    </MonthPart>
  );
}

/** In days lower than this, the dates stand closer together. */
const CELL_ROOMY = 42;

/** How far today's square stands off the edges of its day, and its corners. */
const SQUARES = {
  big: { inset: 4, borderRadius: 12 },
  tight: { inset: 1, borderRadius: 7 },
  roomy: { inset: 3, borderRadius: 9 },
  inline: { inset: 3, borderRadius: 9 },
} as const;

type DayProps = {
  day: CalendarCell;
  look: keyof typeof SQUARES;
  hasRule: boolean;
  peeked: boolean;
  label: string;
  hint: string;
  mark?: CalendarMark;
  onPress: (date: CivilDate) => void;
};

const Day = memo(function Day({ day, look, hasRule, peeked, label, hint, mark, onPress }: DayProps) {
  const is = (name: (typeof day.classes)[number]) => day.classes.includes(name);
  const today = is('today');
  const textColor = today ? styles.onToday : is('white') && styles.white;
  const fadedText = is('out') && !today && styles.out;
  return (
    <Pressable
      testID={`calendar.cell.${day.date}`}
      role="button"
      aria-label={label}
      {...selectedProps(peeked)}
      accessibilityHint={hint}
      onPress={() => onPress(day.date)}
      style={[styles.day, hasRule && styles.rule, is('friday') && styles.friday]}
    >
      {today && <View testID="calendar.today.square" style={[styles.square, SQUARES[look]]} />}
      {peeked && <View testID="calendar.peek.ring" style={[styles.peek, SQUARES[look]]} />}
      <View aria-hidden style={[styles.numbers, look === 'inline' && styles.inline]}>
        <Text
          maxFontSizeMultiplier={1}
          style={[styles.hijri, look === 'big' && styles.bigHijri, textColor, fadedText]}
        >
          {day.day}
        </Text>
        <Text
          maxFontSizeMultiplier={1}
          style={[
            styles.civil,
            look === 'big' && styles.bigCivil,
            look === 'tight' && styles.close,
            today && styles.onToday,
            fadedText,
          ]}
        >
          {civilDay(day)}
        </Text>
      </View>
      <CellMarks mark={mark} onToday={today} />
    </Pressable>
  );
});

const CALENDAR_HAIRLINE = 'rgba(246, 236, 216, 0.12)';

const styles = StyleSheet.create({
  week: { flexDirection: 'row' },
  weekday: {
    flex: 1,
    fontFamily: font.caps,
    fontSize: 11,
    lineHeight: 13,
    textAlign: 'center',
    color: color.cream3,
  },
  largeWeekday: { fontSize: 11.5, lineHeight: 15 },
  grid: { marginTop: 7, overflow: 'hidden' },
  weeks: { borderTopWidth: 1, borderColor: CALENDAR_HAIRLINE },
  day: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    borderBottomWidth: 1,
    borderColor: CALENDAR_HAIRLINE,
  },
  rule: { borderEndWidth: 1 },
  friday: { backgroundColor: 'rgba(246, 236, 216, 0.055)' },
  square: {
    position: 'absolute',
    backgroundColor: color.cream,
    boxShadow: '0 0 14px rgba(246, 236, 216, 0.35)',
  },
  peek: { position: 'absolute', borderWidth: 1.5, borderColor: color.aqua },
  numbers: { alignItems: 'center', gap: 1 },
  inline: { flexDirection: 'row', alignItems: 'baseline', gap: 5 },
  hijri: { ...tabular, fontFamily: font.numeral, fontSize: 18, lineHeight: 19, color: color.cream },
  bigHijri: { fontSize: 23, lineHeight: 25 },
  civil: { ...tabular, fontFamily: font.text, fontSize: 11, lineHeight: 12, color: color.gregorian },
  bigCivil: { fontSize: 12.5, lineHeight: 15 },
  close: { marginTop: -2 },
  white: { color: color.gold },
  onToday: { color: color.night },
  out: { opacity: 0.52, color: color.cream },
});
