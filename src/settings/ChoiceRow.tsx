import type { Ref } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { Chevron } from '@/src/ui/Chevron';
import { HelpText, Lines } from '@/src/ui/rows';
import { color } from '@/src/ui/theme';

type Props = {
  label: string;
  help?: string;
  warning?: string;
  selected: boolean;
  onPress: () => void;
  /** Opens another screen. */
  more?: boolean;
  ref?: Ref<View>;
  testID?: string;
};

/** One of several choices, with a mark if it is selected. */
export const ChoiceRow = ({ label, help, warning, selected, onPress, more, ref, testID }: Props) => (
  <Pressable
    ref={ref}
    role="radio"
    aria-checked={selected}
    aria-label={[label, help, warning].filter(Boolean).join('. ')}
    onPress={onPress}
    testID={testID}
    style={({ pressed }) => [styles.row, pressed && styles.pressed]}
  >
    <View style={[styles.mark, selected && styles.marked]}>{selected && <View style={styles.dot} />}</View>
    <View style={styles.words}>
      <Lines title={label} sub={help} tint={selected ? color.aqua : undefined} />
      {warning && <HelpText tint={color.gold}>{warning}</HelpText>}
    </View>
    {more && <Chevron />}
  </Pressable>
);

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    minHeight: 56,
    paddingVertical: 12,
    paddingHorizontal: 18,
  },
  pressed: { backgroundColor: color.glassHighlight },
  mark: {
    width: 22,
    height: 22,
    borderRadius: 11,
    borderWidth: 1.5,
    borderColor: color.cream3,
    alignItems: 'center',
    justifyContent: 'center',
  },
  marked: { borderColor: color.aqua },
  dot: { width: 11, height: 11, borderRadius: 5.5, backgroundColor: color.aqua },
  words: { flex: 1, gap: 4 },
});
