import { Pressable, StyleSheet, View } from 'react-native';
import type { SightingLineView } from '@/core/stage/sighting';
import { color, font } from '@/src/ui/theme';
import { StageText } from '../pieces';
import type { Shift } from '../world-frame';
import { MonthPart } from './pieces';

type Props = {
  line: SightingLineView;
  onPress: () => void;
  shift?: Shift;
  onHeight?: (height: number) => void;
};

/** Tells by which sighting the month began. A press lets the user change it. */
export const SightingLine = ({ line, onPress, shift, onHeight }: Props) => (
  <View
    testID="calendar.sighting.row"
    onLayout={({ nativeEvent }) => onHeight?.(nativeEvent.layout.height)}
    style={styles.row}
  >
    <MonthPart shift={shift} depth={1}>
      <Pressable
        testID="calendar.sighting"
        role="button"
        aria-label={line.label}
        hitSlop={{ top: 14, bottom: 14, left: 12, right: 8 }}
        onPress={onPress}
        style={({ pressed }) => pressed && styles.pressed}
      >
        <StageText style={styles.text}>
          {line.parts.map(({ text, is }) => (
            <StageText
              key={is}
              style={[
                styles.text,
                is === 'change' && styles.change,
                is === 'text' && line.adjusted && styles.adjusted,
              ]}
            >
              {text}
            </StageText>
          ))}
        </StageText>
      </Pressable>
    </MonthPart>
  </View>
);

const styles = StyleSheet.create({
  row: { alignItems: 'flex-end', paddingTop: 8 },
  pressed: { opacity: 0.7 },
  text: { fontFamily: font.ui, fontSize: 12, lineHeight: 16, textAlign: 'right', color: color.cream3 },
  change: { color: color.aqua },
  adjusted: { color: color.gold },
});
