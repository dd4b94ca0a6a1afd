import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';
import { Text } from '@/src/platform/text';

/** Centred, in lines of about the same length, so that no word stands alone. */
export const EvenText = ({ style, children }: { style: StyleProp<TextStyle>; children: string }) => (
  <Text {...EVEN} style={[style, even]}>
    {children}
  </Text>
);

/** The same for other texts: a property for phones, and a style for browsers. */
export const EVEN = { textBreakStrategy: 'balanced' } as const;
export const { even } = StyleSheet.create({
  even: { textAlign: 'center', textWrap: 'balance' } as TextStyle,
});
