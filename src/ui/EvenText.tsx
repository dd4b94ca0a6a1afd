import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';
import { Text } from '@/src/platform/text';

/** Centred, in lines of about the same length, so that no word stands alone. */
export const EvenText = ({ style, children }: { style: StyleProp<TextStyle>; children: string }) => (
  <Text textBreakStrategy="balanced" style={[style, styles.even]}>
    {children}
  </Text>
);

const styles = StyleSheet.create({ even: { textAlign: 'center', textWrap: 'balance' } as TextStyle });
