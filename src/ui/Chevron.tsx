import { StyleSheet } from 'react-native';
import { Text } from '@/src/platform/text';
import { color, font } from './theme';

/** The arrow at the end of a row that opens another screen. */
export const Chevron = () => (
  <Text aria-hidden style={styles.chevron}>
    ›
  </Text>
);

const styles = StyleSheet.create({
  chevron: { fontFamily: font.ui, fontSize: 24, lineHeight: 26, color: color.cream3 },
});
