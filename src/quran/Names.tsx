import { memo } from 'react';
import { type StyleProp, StyleSheet, Text, type TextStyle } from 'react-native';
import { juzNameText, surahNameText } from '@/core/quran/glyphs';
import { SURAHS } from '@/core/quran/surahs';
import { useFontScale } from '@/src/platform/font-scale';
import { color } from '@/src/ui/theme';
import { QURAN_COMMON_FONT, SURAH_NAME_FONT, useFontsThere } from './fonts';

type SurahNameProps = {
  surah: number;
  /** With the word "surah" before it. */
  word?: boolean;
  /** Beside the same name in letters, which is read out already. */
  decorative?: boolean;
  style?: StyleProp<TextStyle>;
};

/** The calligraphed name of a surah. */
export const SurahName = memo(({ surah, word = false, decorative = false, style }: SurahNameProps) => {
  const drawn = useFontsThere();
  return (
    <Text
      numberOfLines={1}
      allowFontScaling={false}
      style={[styles.surah, style]}
      {...(decorative ? { 'aria-hidden': true } : { role: 'img', 'aria-label': SURAHS[surah - 1]?.arabic })}
    >
      {drawn && surahNameText(surah, word)}
    </Text>
  );
});

/** From here on enlarged words need the room of the signs that lie behind them. */
const SIGNS_TEXT_SCALE = 1.15;

export const useSignsFit = () => useFontScale() <= SIGNS_TEXT_SCALE;

/** Large and faint in a card's corner, as long as the card's words leave it free. */
export const CornerName = (props: Pick<SurahNameProps, 'surah' | 'style'>) =>
  useSignsFit() ? <SurahName decorative {...props} /> : null;

type JuzNameProps = { juz: number; label: string; style?: StyleProp<TextStyle> };

export const JuzName = memo(({ juz, label, style }: JuzNameProps) => (
  <Text numberOfLines={1} allowFontScaling={false} role="img" aria-label={label} style={[styles.juz, style]}>
    {juzNameText(juz)}
  </Text>
));

const styles = StyleSheet.create({
  surah: { fontFamily: SURAH_NAME_FONT, color: color.gold },
  juz: { fontFamily: QURAN_COMMON_FONT, color: color.goldLine },
});
