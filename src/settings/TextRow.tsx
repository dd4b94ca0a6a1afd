import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, type TextInputProps, View } from 'react-native';
import type { RowOf } from '@/core/settings/rows';
import { TextField } from '@/src/ui/controls/TextField';
import { Help, Lines } from '@/src/ui/rows';

type Props = {
  row: RowOf<'text' | 'masjidUrl'>;
  /** What is stored. */
  value: string;
  help?: string;
  /** Told once for each text, when typing has ended. */
  onText: (text: string) => void;
  input?: TextInputProps;
};

/** A setting that is typed. */
export function TextRow({ row, value, help, onText, input }: Props) {
  const kept = { over: value, text: value, told: value };
  const [typed, setTyped] = useState(kept);
  // The row can get another text by itself, such as that of a Friday session which has moved up.
  if (typed.over !== value) setTyped(kept);

  const text = typed.text.trim();
  const notify = () => {
    setTyped({ ...typed, told: text });
    onText(text);
  };
  const leave = () => {
    if (text !== typed.told) notify();
  };
  const close = useEffectEvent(leave);
  useEffect(() => () => close(), []);
  return (
    <View style={styles.row}>
      <Lines title={row.label} />
      <TextField
        label={row.placeholder}
        aria-label={row.label}
        value={typed.text}
        maxLength={row.max}
        onChangeText={(next) => setTyped({ ...typed, text: next })}
        onBlur={leave}
        onSubmitEditing={notify}
        returnKeyType="done"
        testID={`settings.row.${row.id}`}
        {...input}
      />
      {help && <Help>{help}</Help>}
    </View>
  );
}

const styles = StyleSheet.create({ row: { gap: 8, paddingVertical: 14, paddingHorizontal: 18 } });
