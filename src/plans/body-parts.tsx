import { StyleSheet, View } from 'react-native';
import { Text } from '@/src/platform/text';
import { Icon } from '@/src/ui/icons/Icon';
import { ProgressBar } from '@/src/ui/ProgressBar';
import { text } from '@/src/ui/text-styles';
import { PLAN_GREEN } from './parts';

export type BodyProps<Body> = { body: Body; tint: string; reading: string };

/** How much of the plan is read, and where it stands. */
export const PlanProgress = ({
  progress,
  place,
  tint,
}: {
  progress: number;
  place: string;
  tint: string;
}) => (
  <View style={styles.place}>
    <ProgressBar testID="plan.bar" label={place} progress={progress} tint={tint} />
    <Text style={text.help}>{place}</Text>
  </View>
);

/** A remark on the day's reading. */
export const Note = ({ done, text: words }: { done: boolean; text: string }) => (
  <View style={styles.note}>
    {done && <Icon name="check" size={20} color={PLAN_GREEN} />}
    <Text style={[text.body, styles.grows]}>{words}</Text>
  </View>
);

/** A label, with its value at the end of the line. */
export const SumLine = ({ label, value, small }: { label: string; value: string; small?: boolean }) => (
  <View accessible role="group" aria-label={[label, value].filter(Boolean).join(', ')} style={styles.line}>
    <Text style={small ? text.help : text.label}>{label}</Text>
    <Text style={[text.detail, styles.end]}>{value}</Text>
  </View>
);

const styles = StyleSheet.create({
  place: { gap: 8 },
  note: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  grows: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  end: { flex: 1, textAlign: 'right' },
});
