import { StyleSheet } from 'react-native';
import { Text } from '@/src/platform/text';
import { color, font } from '@/src/ui/theme';

/** A heading of the deck. */
export const Section = ({ label, first = false }: { label: string; first?: boolean }) => (
  <Text role="heading" aria-label={label} style={[styles.label, first && styles.first]}>
    {label}
  </Text>
);

const styles = StyleSheet.create({
  label: {
    marginTop: 28,
    marginBottom: 10,
    fontFamily: font.caps,
    fontSize: 13,
    lineHeight: 18,
    letterSpacing: 1.6,
    textTransform: 'uppercase',
    color: color.goldLine,
  },
  first: { marginTop: 10 },
});
