import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Help, Lines, type Words } from '@/src/settings/kit';
import { TextField } from '@/src/ui/controls/TextField';

type Props = Omit<Words, 'value'> & {
  value: string;
  field: { max: number; placeholder: string };
  /** Told once for each text, when typing has ended. */
  onText: (text: string) => void;
  testID: string;
};

/** A setting that is typed. */
export function TextRow({ title, sub, value, field, onText, testID }: Props) {
  const [typed, setTyped] = useState({ of: value, text: value });
  // Another change can give the row another text, such as a Friday session that has moved up.
  if (typed.of !== value) setTyped({ of: value, text: value });

  const end = () => {
    const text = typed.text.trim();
    if (text !== value) onText(text);
  };
  const leave = useEffectEvent(end);
  useEffect(() => () => leave(), []);
  return (
    <View style={styles.row}>
      <Lines title={title} />
      <TextField
        label={field.placeholder}
        aria-label={title}
        value={typed.text}
        maxLength={field.max}
        onChangeText={(text) => setTyped({ of: value, text })}
        onBlur={end}
        onSubmitEditing={end}
        returnKeyType="done"
        testID={testID}
      />
      {sub && <Help>{sub}</Help>}
    </View>
  );
}

const styles = StyleSheet.create({ row: { gap: 8, paddingVertical: 14, paddingHorizontal: 18 } });
