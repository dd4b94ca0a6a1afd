import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';
import { Text } from '@/src/platform/text';

/** Centred text in lines of about the same length, so that no word is alone on a line. */
export const BalancedText = ({ style, children }: { style: StyleProp<TextStyle>; children: string }) => (
  <Text {...BALANCED_TEXT_PROPS} style={[style, balanced]}>
    {children}
  </Text>
);

/** Does the same for other texts. Use both: phones need the prop, browsers the style. */
export const BALANCED_TEXT_PROPS = { textBreakStrategy: 'balanced' } as const;
export const { even: balanced } = StyleSheet.create({
  even: { textAlign: 'center', textWrap: 'balance' } as TextStyle,
});
