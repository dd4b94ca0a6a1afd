import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Text } from '@/src/platform/text';
import { text } from './text-styles';
import { color } from './theme';

/** The heading of a part of a long list, with a line to the right edge. */
export const ShelfHeading = ({ children, style }: { children: string; style?: StyleProp<ViewStyle> }) => (
  <View style={[styles.row, style]}>
    <Text role="heading" aria-label={children} numberOfLines={2} style={[text.label, styles.words]}>
      {children}
    </Text>
    <View style={styles.rule} />
  </View>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  words: { flexShrink: 1, color: color.goldLine },
  rule: { flexGrow: 1, flexBasis: 12, height: StyleSheet.hairlineWidth, backgroundColor: color.glassEdge },
});
