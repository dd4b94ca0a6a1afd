import { StyleSheet } from 'react-native';
import { Text } from '@/src/platform/text';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

/** A heading of the deck. */
export function Section({ label, first = false }: { label: string; first?: boolean }) {
  return (
    <Text role="heading" aria-label={label} style={[text.label, styles.label, first && styles.first]}>
      {label}
    </Text>
  );
}

const styles = StyleSheet.create({
  label: { marginTop: 28, marginBottom: 12, color: color.goldLine },
  first: { marginTop: 10 },
});
