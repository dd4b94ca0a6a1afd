import { StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import type { CalendarMark } from '@/core/companion/calendar-marks';
import { Text } from '@/src/platform/text';
import { FULL_SIZE } from '@/src/ui/icons/Icon';
import { color, font } from '@/src/ui/theme';

/** Marks a day that is one of the last ten nights, or whose fast the user keeps for later. */
export function CellMarks({ mark, onToday }: { mark?: CalendarMark; onToday: boolean }) {
  if (!mark) return null;
  const ink = onToday ? color.night : color.cream;
  return (
    <>
      {mark.night !== null && (
        <View testID={mark.odd ? 'calendar.mark.odd' : 'calendar.mark.night'} style={styles.night}>
          <Crescent size={8} color={mark.odd && !onToday ? color.gold : ink} />
        </View>
      )}
      {mark.kept && (
        <View testID="calendar.mark.kept" style={[styles.ring, styles.kept, { borderColor: ink }]} />
      )}
    </>
  );
}

/** Explains the marks. */
export const MarksLegend = ({ lines, kept }: { lines: readonly string[]; kept: boolean }) =>
  lines.length > 0 && (
    <View testID="calendar.marks.legend" style={styles.legend}>
      {lines.map((line, at) => (
        <View key={line} style={styles.line}>
          {at === 0 && kept ? <View style={styles.ring} /> : <Crescent size={7} color={color.gold} />}
          <Text style={styles.words}>{line}</Text>
        </View>
      ))}
    </View>
  );

const Crescent = ({ size, color }: { size: number; color: string }) => (
  <Svg width={size} height={size} viewBox="0 0 8 8" aria-hidden style={FULL_SIZE}>
    <Path d="M5.2 0.6A3.5 3.5 0 1 0 5.2 7.4A2.7 3.2 0 0 1 5.2 0.6Z" fill={color} />
  </Svg>
);

const styles = StyleSheet.create({
  night: { position: 'absolute', top: 4, left: 5 },
  ring: { width: 6, height: 6, borderWidth: 1, borderRadius: 3, borderColor: color.cream },
  kept: { position: 'absolute', top: 5, right: 6 },
  legend: { marginVertical: 10, paddingHorizontal: 12, alignItems: 'center', gap: 4 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 7 },
  words: { flexShrink: 1, fontFamily: font.text, fontSize: 14, lineHeight: 18, color: color.cream3 },
});
