import { StyleSheet } from 'react-native';
import { Text } from '@/src/platform/text';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

/** A heading of the deck. */
export function DeckHeading({ label }: { label: string }) {
  return (
    <Text role="heading" aria-label={label} style={[text.label, styles.label]}>
      {label}
    </Text>
  );
}

const styles = StyleSheet.create({
  label: { marginTop: 28, marginBottom: 12, color: color.goldLine },
});
