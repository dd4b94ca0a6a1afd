import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { readAyahEntry } from '@/core/player/range';
import { Text } from '@/src/platform/text';
import { TextInput } from '@/src/platform/text-input';
import { Stepper } from '@/src/ui/controls/Stepper';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

type Props = {
  label: string;
  /** Null while nothing is chosen; the first step then chooses 1. */
  value: number | null;
  max: number;
  onChange: (value: number) => void;
};

/** A number from 1 to `max`, to step or to type. */
export function NumberField({ label, value, max, onChange }: Props) {
  const { t, number } = useI18n();
  const [typed, setTyped] = useState<string | null>(null);
  const end = () => {
    const entry = readAyahEntry(typed ?? '');
    if (entry) onChange(Math.min(entry, max));
    setTyped(null);
  };
  const shown = value === null ? '—' : number(value);
  return (
    <View style={styles.field}>
      <Text style={text.label}>{label}</Text>
      <Stepper
        label={label}
        value={value ?? 0}
        min={value === null ? 0 : 1}
        max={max}
        onChange={onChange}
        middle={
          <TextInput
            aria-label={`${label} ${value === null ? t('hifzR2.portion.unset') : shown}`}
            value={typed ?? shown}
            placeholder={shown}
            placeholderTextColor={color.cream3}
            selectionColor={color.aqua}
            inputMode="numeric"
            maxLength={3}
            returnKeyType="done"
            onFocus={() => setTyped('')}
            onChangeText={setTyped}
            onBlur={end}
            style={[text.bigFigure, styles.number]}
          />
        }
      />
    </View>
  );
}

const styles = StyleSheet.create({
  field: { gap: 6 },
  number: { width: 44, padding: 0, textAlign: 'center' },
});
