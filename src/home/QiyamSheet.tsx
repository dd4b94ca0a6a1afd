import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { type QiyamRow, qiyamSheet } from '@/core/home/qiyam-sheet';
import type { NightSpan } from '@/core/prayer/context';
import { Text } from '@/src/platform/text';
import { useMinute } from '@/src/ui/clock';
import { useI18n } from '@/src/ui/i18n';
import { Sheet } from '@/src/ui/Sheet';
import { text } from '@/src/ui/text-styles';
import { color, restOfLine } from '@/src/ui/theme';

type Props = { night: NightSpan | null; onClose: () => void };

/** Explains the night prayer and shows the hours of a night. Closed while `night` is null. */
export function QiyamSheet({ night, onClose }: Props) {
  const i18n = useI18n();
  const now = useMinute();
  // Keeps the last night on the sheet while it closes.
  const [shown, setShown] = useState(night);
  if (night && night !== shown) setShown(night);
  if (!shown) return null;
  const { title, lead, rows, referencesLine, note } = qiyamSheet(shown, now, i18n);
  return (
    <Sheet open={night !== null} onClose={onClose} title={title} subtitle={lead}>
      <View testID="home.qiyam">
        {rows.map((row) => (
          <NightRow key={row.label} {...row} />
        ))}
        {referencesLine !== '' && <Text style={[text.fine, styles.note]}>{referencesLine}</Text>}
        <Text style={[text.fine, styles.note]}>{note}</Text>
      </View>
    </Sheet>
  );
}

const NightRow = ({ label, help, value, gold }: QiyamRow) => (
  <View
    accessible
    role="group"
    aria-label={`${[label, help].filter(Boolean).join(', ')}. ${value}`}
    style={styles.row}
  >
    <View aria-hidden style={restOfLine}>
      <Text style={[text.smallName, gold && styles.gold]}>{label}</Text>
      {help !== '' && <Text style={text.help}>{help}</Text>}
    </View>
    <Text aria-hidden style={[text.figure, styles.value, gold && styles.gold]}>
      {value}
    </Text>
  </View>
);

const styles = StyleSheet.create({
  row: {
    minHeight: 52,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    alignContent: 'center',
    columnGap: 16,
    paddingVertical: 10,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: color.glassEdge,
  },
  value: { maxWidth: '100%', marginLeft: 'auto', textAlign: 'right' },
  gold: { color: color.gold },
  note: { marginTop: 14 },
});
