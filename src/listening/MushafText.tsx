import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { Text } from '@/src/platform/text';
import { MUSHAF_FONT } from '@/src/quran/fonts';
import { useLayout } from '@/src/ui/layout';
import { color, font } from '@/src/ui/theme';

type Props = {
  plain?: boolean;
  small?: boolean;
  /** For reading from a distance. */
  large?: boolean;
  tint?: string;
  testID?: string;
  children: ReactNode;
};

/** Arabic words in the mushaf's font, or in the plain one if their spelling isn't the mushaf's. */
export function MushafText({ plain, small, large, tint = color.cream, testID, children }: Props) {
  const { kind } = useLayout();
  return (
    <Text
      testID={testID}
      style={[
        styles.arabic,
        { color: tint, fontFamily: plain ? font.arabic : MUSHAF_FONT },
        small && styles.small,
        large && (kind === 'tablet' ? styles.largest : styles.large),
      ]}
    >
      {children}
    </Text>
  );
}

const styles = StyleSheet.create({
  arabic: { fontSize: 28, lineHeight: 58, textAlign: 'right', writingDirection: 'rtl' },
  large: { fontSize: 42, lineHeight: 84 },
  largest: { fontSize: 64, lineHeight: 124 },
  small: { fontSize: 22, lineHeight: 44 },
});
