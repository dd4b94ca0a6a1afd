import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { type SharedValue, useAnimatedReaction } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { litMode } from '@/core/stage/turn';
import { Text } from '@/src/platform/text';
import { chromeEdge, color, font } from '@/src/ui/theme';
import { useOnChange } from '@/src/ui/use-on-change';

export const DOTS_HEIGHT = 26;
/** Top of the dots below the status bar. */
export const DOTS_TOP = 54;
/** What the stage's content keeps free for them, below the chrome. */
export const DOTS_ROOM = 24;

type Props = {
  /** The names of the worlds on the stage, in their order. */
  names: readonly string[];
  index: number;
  /** The carousel's position. */
  pos: SharedValue<number>;
  onNext: () => void;
  onModes: () => void;
  label: string;
  nextLabel: string;
};

/** Which world the stage shows. A tap turns to the next, a long press chooses among them. */
export function ModeDots({ names, index, pos, onNext, onModes, label, nextLabel }: Props) {
  const count = names.length;
  const [lit, setLit] = useState(index);
  useOnChange([index, count], () => setLit(index)); // with other worlds the same place is another dot
  useAnimatedReaction(
    () => litMode(pos.value, count),
    (now, before) => {
      if (before !== null && now !== before) scheduleOnRN(setLit, now);
    },
    [count],
  );
  return (
    <Pressable
      role="button"
      aria-label={label}
      accessibilityHint={nextLabel}
      hitSlop={{ top: 8, bottom: 10, left: 12, right: 12 }}
      onPress={onNext}
      onLongPress={onModes}
      style={({ pressed }) => [styles.bar, pressed && { opacity: 0.7 }]}
    >
      {names.map((name, at) => (
        <View key={name} style={[styles.dot, at === lit && styles.lit]} />
      ))}
      {/* As wide as the longest name, so that the dots stay in place. */}
      <View testID="home.modes.labelBox" style={styles.names}>
        {names.map((name, at) => (
          <Text
            key={name}
            aria-hidden={at !== lit}
            numberOfLines={1}
            maxFontSizeMultiplier={1.4}
            style={[styles.name, at !== lit && styles.folded]}
          >
            {name}
          </Text>
        ))}
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  bar: { height: DOTS_HEIGHT, alignSelf: 'center', flexDirection: 'row', alignItems: 'center', gap: 6 },
  dot: { width: 5, height: 5, borderRadius: 3, backgroundColor: color.cream, opacity: 0.4 },
  lit: { width: 16, backgroundColor: color.aqua, opacity: 1 },
  names: { marginStart: 4 },
  name: {
    ...chromeEdge,
    fontFamily: font.caps,
    fontSize: 11,
    lineHeight: 16,
    letterSpacing: 1.2,
    textTransform: 'uppercase',
    color: color.cream2,
  },
  folded: { height: 0, opacity: 0 },
});
