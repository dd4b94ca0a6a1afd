import type { ReactElement } from 'react';
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Text } from '@/src/platform/text';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

type Group<Value> = {
  options: readonly { value: Value; label: string; note?: string; icon?: IconName }[];
  label: string;
  /** The number of chips in each row, all of the same width. */
  columns?: number;
  style?: StyleProp<ViewStyle>;
};

type One<Value> = {
  multi?: false;
  value: Value;
  onChange: (value: Value) => void;
  /** Also calls `onChange` for a press on the chosen chip. */
  again?: boolean;
};

type Many<Value> = {
  multi: true;
  value: readonly Value[];
  /** Gets the chosen values in the order of the options. */
  onChange: (values: Value[]) => void;
  /** At least this many stay chosen. */
  min?: number;
};

type Plain = string | number | null;

export function Chips<Value extends Plain>(props: Group<Value> & One<Value>): ReactElement;
export function Chips<Value extends Plain>(props: Group<Value> & Many<Value>): ReactElement;
export function Chips<Value extends Plain>(props: Group<Value> & (One<Value> | Many<Value>)) {
  const { options, label, columns, style, ...choice } = props;
  const cell = columns ? [styles.cell, { flexBasis: `${Math.floor(92 / columns)}%` as const }] : undefined;
  const isOn = (value: Value) => (choice.multi ? choice.value.includes(value) : choice.value === value);
  const press = (value: Value) => {
    const on = isOn(value);
    if (!choice.multi) {
      if (!on || choice.again) choice.onChange(value);
    } else if (!on || choice.value.length > (choice.min ?? 0)) {
      const values = options.map((option) => option.value);
      choice.onChange(values.filter((each) => isOn(each) !== (each === value)));
    }
  };
  return (
    <View role={choice.multi ? 'group' : 'radiogroup'} aria-label={label} style={[styles.chips, style]}>
      {options.map(({ value, label, note, icon }) => {
        const on = isOn(value);
        const tint = on ? color.aqua : color.cream2;
        return (
          <Pressable
            key={String(value)}
            role={choice.multi ? 'checkbox' : 'radio'}
            aria-checked={on}
            aria-label={note ? `${label}, ${note}` : label}
            onPress={() => press(value)}
            style={({ pressed }) => [styles.chip, cell, on && styles.on, pressed && styles.pressed]}
          >
            {icon && (
              <View style={styles.icon}>
                <Icon name={icon} size={18} color={tint} />
              </View>
            )}
            <View style={styles.words}>
              <Text style={[text.chip, { color: tint }]}>{label}</Text>
              {note && <Text style={text.fine}>{note}</Text>}
            </View>
          </Pressable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  chip: {
    minHeight: 44,
    maxWidth: '100%',
    paddingVertical: 7,
    paddingHorizontal: 16,
    gap: 8,
    flexDirection: 'row',
    alignItems: 'center',
    borderRadius: 22,
    borderWidth: 1,
    borderColor: color.glassEdge,
  },
  cell: { flexGrow: 1, justifyContent: 'center', paddingHorizontal: 4 },
  on: { borderColor: color.aqua, backgroundColor: 'rgba(111, 224, 239, 0.14)' },
  icon: { flexShrink: 0 },
  pressed: { opacity: 0.7 },
  words: { flexShrink: 1, alignItems: 'center' },
});
