import { useRef, useState } from 'react';
import { type StyleProp, StyleSheet, type TextInputProps, View, type ViewStyle } from 'react-native';
import { hourIsWhole, readTime, type TimeFields, timeFields, twoDigits } from '@/core/shell/time-field';
import { hasHalves } from '@/core/text/date-forms';
import { Text } from '@/src/platform/text';
import { TextInput } from '@/src/platform/text-input';
import { useI18n } from '@/src/ui/i18n';
import { color, font, tabular } from '@/src/ui/theme';
import { Segmented } from './Segmented';

type Props = {
  /** Minutes of the day, or null for no time. */
  value: number | null;
  onChange: (minutes: number | null) => void;
  label: string;
  /** The half of the day in which an empty field starts. */
  defaultPm?: boolean;
  style?: StyleProp<ViewStyle>;
};

export function TimeField({ value, onChange, label, defaultPm = true, style }: Props) {
  const i18n = useI18n();
  const hour12 = hasHalves(i18n);
  const minuteBox = useRef<TextInput>(null);
  const [fields, setFields] = useState(() => timeFields(value, hour12, defaultPm));
  const [owned, setOwned] = useState(value);
  const read = readTime(fields, hour12);
  const bad = read.badHour || read.badMinute;
  if (value !== owned) {
    setOwned(value);
    if (!bad && read.value !== value) setFields(timeFields(value, hour12, defaultPm));
  }

  const edit = (change: Partial<TimeFields>) => {
    const next = { ...fields, ...change };
    setFields(next);
    const now = readTime(next, hour12);
    if (!now.badHour && !now.badMinute && now.value !== value) onChange(now.value);
  };
  const halves = [
    { value: false, label: i18n.t('kit.time.am') },
    { value: true, label: i18n.t('kit.time.pm') },
  ];
  return (
    <View role="group" aria-label={label} style={[styles.row, style]}>
      <Box
        aria-label={`${label}, ${i18n.t('time.hour')}`}
        value={fields.hour}
        bad={read.badHour}
        returnKeyType="next"
        onSubmitEditing={() => minuteBox.current?.focus()}
        onChangeText={(typed) => {
          const hour = twoDigits(typed);
          edit({ hour });
          if (hourIsWhole(hour, hour12)) minuteBox.current?.focus();
        }}
      />
      <Text style={styles.colon}>:</Text>
      <Box
        ref={minuteBox}
        aria-label={`${label}, ${i18n.t('time.minute')}`}
        value={fields.minute}
        bad={read.badMinute}
        onChangeText={(typed) => edit({ minute: twoDigits(typed) })}
        onBlur={() => fields.minute && setFields({ ...fields, minute: fields.minute.padStart(2, '0') })}
      />
      {hour12 && (
        <Segmented
          options={halves}
          value={fields.pm}
          onChange={(pm) => edit({ pm })}
          label={label}
          style={styles.halves}
        />
      )}
    </View>
  );
}

const Box = ({ bad, ...input }: TextInputProps & { bad: boolean; ref?: React.Ref<TextInput> }) => (
  <TextInput
    inputMode="numeric"
    placeholder="--"
    placeholderTextColor={color.cream3}
    selectTextOnFocus
    aria-invalid={bad}
    style={[styles.box, bad && styles.bad]}
    {...input}
  />
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  box: {
    ...tabular,
    width: 56,
    height: 48,
    textAlign: 'center',
    fontFamily: font.numeral,
    fontSize: 22,
    color: color.cream,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: color.glassEdge,
    backgroundColor: color.glassHighlight,
  },
  bad: { borderColor: color.error, color: color.error },
  colon: { fontFamily: font.numeral, fontSize: 22, color: color.cream2 },
  halves: { marginLeft: 8, width: 120 },
});
