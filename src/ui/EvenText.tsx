import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';
import { Text } from '@/src/platform/text';

/** Centred, in lines of about the same length, so that no word stands alone. */
export const EvenText = ({ style, children }: { style: StyleProp<TextStyle>; children: string }) => (
  <Text textBreakStrategy="balanced" style={[style, styles.even]}>
    {children}
  </Text>
);

/** A number stays in the line of its word. */
export const numbersHeld = (line: string) => line.replace(/ (?=\d)|(?<=\d) /g, '\u00a0');

const styles = StyleSheet.create({ even: { textAlign: 'center', textWrap: 'balance' } as TextStyle });
