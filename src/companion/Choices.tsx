import { Pressable, StyleSheet, View } from 'react-native';
import type { QuestionChoice } from '@/core/companion/lines';
import { Text } from '@/src/platform/text';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

type ChoicesProps<Value> = {
  label: string;
  choices: readonly QuestionChoice<Value>[];
  onChoose: (value: Value) => void;
};

/** Answers to choose one from. */
export const Choices = <Value extends string>({ label, choices, onChoose }: ChoicesProps<Value>) => (
  <View role="radiogroup" aria-label={label} style={styles.choices}>
    {choices.map(({ value, label, help, selected }) => (
      <Pressable
        key={value}
        role="radio"
        aria-checked={selected}
        aria-label={help ? `${label}. ${help}` : label}
        onPress={() => onChoose(value)}
        testID={`companion.choice.${value}`}
        style={({ pressed }) => [styles.choice, selected && styles.chosen, pressed && styles.pressed]}
      >
        <View style={[styles.mark, selected && { borderColor: color.aqua }]}>
          {selected && <View style={styles.marked} />}
        </View>
        <View style={styles.words}>
          <Text style={text.name}>{label}</Text>
          {help && <Text style={text.help}>{help}</Text>}
        </View>
      </Pressable>
    ))}
  </View>
);

const styles = StyleSheet.create({
  pressed: { opacity: 0.7 },

  choices: { gap: 10 },
  choice: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingVertical: 11,
    paddingHorizontal: 16,
    borderWidth: 1,
    borderRadius: 16,
    borderColor: color.glassEdge,
  },
  chosen: { borderColor: color.aqua, backgroundColor: 'rgba(111, 224, 239, 0.08)' },
  mark: {
    width: 22,
    height: 22,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1.5,
    borderRadius: 11,
    borderColor: color.cream3,
  },
  marked: { width: 11, height: 11, borderRadius: 5.5, backgroundColor: color.aqua },
  words: { flex: 1, gap: 1 },
});
