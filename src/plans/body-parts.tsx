import { StyleSheet, View } from 'react-native';
import { Text } from '@/src/platform/text';
import { Icon } from '@/src/ui/icons/Icon';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { PLAN_GREEN } from './parts';

export type BodyProps<Body> = { body: Body; ink: string; reading: string };

/** How much of the plan is read, and where it stands. */
export const Bar = ({ progress, place, ink }: { progress: number; place: string; ink: string }) => (
  <View style={styles.place}>
    <View
      testID="plan.bar"
      role="progressbar"
      aria-label={place}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={Math.round(progress * 100)}
      style={styles.bar}
    >
      <View
        style={[styles.read, { width: `${(progress * 100).toFixed(1)}%` as '1%', backgroundColor: ink }]}
      />
    </View>
    <Text style={text.help}>{place}</Text>
  </View>
);

/** A word on the day's reading. */
export const Note = ({ done, text: words }: { done: boolean; text: string }) => (
  <View style={styles.note}>
    {done && <Icon name="check" size={20} color={PLAN_GREEN} />}
    <Text style={[text.body, styles.grows]}>{words}</Text>
  </View>
);

/** What is told, and at the end of its line what it comes to. */
export const Line = ({ label, value, small }: { label: string; value: string; small?: boolean }) => (
  <View accessible role="group" aria-label={[label, value].filter(Boolean).join(', ')} style={styles.line}>
    <Text style={small ? text.help : text.label}>{label}</Text>
    <Text style={[text.detail, styles.end]}>{value}</Text>
  </View>
);

const styles = StyleSheet.create({
  place: { gap: 8 },
  bar: { height: 5, borderRadius: 2.5, overflow: 'hidden', backgroundColor: color.glassEdge },
  read: { height: 5 },
  note: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  grows: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  end: { flex: 1, textAlign: 'right' },
});
