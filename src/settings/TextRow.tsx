import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, type TextInputProps, View } from 'react-native';
import type { RowOf } from '@/core/settings/rows';
import { TextField } from '@/src/ui/controls/TextField';
import { HelpText, Lines } from '@/src/ui/rows';

type Props = {
  row: RowOf<'text' | 'masjidUrl'>;
  /** The stored text. */
  value: string;
  help?: string;
  /** Called once the user has finished typing. */
  onText: (text: string) => void;
  input?: TextInputProps;
};

/** A setting with a text field. */
export function TextRow({ row, value, help, onText, input }: Props) {
  const kept = { over: value, text: value, told: value };
  const [typed, setTyped] = useState(kept);
  // The stored text can change by itself, for instance when a Friday session moves up.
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
      {help && <HelpText>{help}</HelpText>}
    </View>
  );
}

const styles = StyleSheet.create({ row: { gap: 8, paddingVertical: 14, paddingHorizontal: 18 } });
