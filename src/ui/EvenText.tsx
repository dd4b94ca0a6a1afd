import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';
import { Text } from '@/src/platform/text';

/** Centred text in lines of about the same length, so that no word is alone on a line. */
export const EvenText = ({ style, children }: { style: StyleProp<TextStyle>; children: string }) => (
  <Text {...EVEN} style={[style, even]}>
    {children}
  </Text>
);

/** Does the same for other texts. Use both: phones need the prop, browsers the style. */
export const EVEN = { textBreakStrategy: 'balanced' } as const;
export const { even } = StyleSheet.create({
  even: { textAlign: 'center', textWrap: 'balance' } as TextStyle,
});
