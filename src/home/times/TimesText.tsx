import type { ComponentProps } from 'react';
import { StyleSheet } from 'react-native';
import { TIMES_TEXT_SCALE } from '@/core/home/times-panel';
import { Text } from '@/src/platform/text';
import { useTextScale } from '@/src/ui/display';
import { color, font } from '@/src/ui/theme';

/** Text of the day panel. It grows with the app's text size, and with the phone's up to a limit. */
export function TimesText({
  size = 16,
  maxFontSizeMultiplier = TIMES_TEXT_SCALE,
  style,
  ...text
}: ComponentProps<typeof Text> & { size?: number }) {
  const scaled = useTextScale();
  return (
    <Text
      maxFontSizeMultiplier={maxFontSizeMultiplier}
      style={[styles.words, { fontSize: scaled(size), lineHeight: scaled(size * 1.25) }, style]}
      {...text}
    />
  );
}

const styles = StyleSheet.create({ words: { fontFamily: font.text, color: color.cream2 } });
