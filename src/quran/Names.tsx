import { memo, useContext } from 'react';
import { Text as PlainText, type StyleProp, StyleSheet, type TextStyle, View } from 'react-native';
import { juzNameText, surahNameText } from '@/core/quran/glyphs';
import { SURAHS } from '@/core/quran/surahs';
import { FitText } from '@/src/platform/fit-text';
import { useFontScale } from '@/src/platform/font-scale';
import { TextSize } from '@/src/platform/text-size';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { ARABIC_LABEL } from './arabic-props';
import { QURAN_COMMON_FONT, SURAH_NAME_FONT, useFontsLoaded } from './fonts';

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
  const drawn = useFontsLoaded();
  return (
    <PlainText
      numberOfLines={1}
      allowFontScaling={false}
      style={[styles.surah, style]}
      {...(decorative
        ? { 'aria-hidden': true }
        : { ...ARABIC_LABEL, role: 'img', 'aria-label': SURAHS[surah - 1]?.arabic })}
    >
      {drawn && surahNameText(surah, word)}
    </PlainText>
  );
});

type HeadProps = {
  /** A few words in capitals over the name. */
  kicker: string;
  tint?: string;
  title: string;
  /** Without a surah only the title is shown. */
  surah?: number;
  large?: boolean;
};

/** The head of a card about a surah. The calligraphed name is at the end, if the words leave room for it. */
export function SurahCardHead({ kicker, tint, title, surah, large = false }: HeadProps) {
  const scale = useFontScale() * useContext(TextSize);
  // What doesn't fit beside the words wraps into a second line, which is cut off.
  const height = ABOVE + (large ? 60 : 52) * scale;
  return (
    <View style={[styles.head, { height }]}>
      <View style={styles.words}>
        <FitText least={0.7} style={[text.label, { color: tint }]}>
          {kicker}
        </FitText>
        <FitText least={0.7} style={[text.heading, large && styles.large]}>
          {title}
        </FitText>
      </View>
      {surah && <SurahName decorative surah={surah} style={[styles.sign, { lineHeight: height }]} />}
    </View>
  );
}

/** How far the calligraphy reaches up over the words, into the card's edge. */
const ABOVE = 14;

/** With larger text, the words need the space where the calligraphy would be. */
const SIGNS_TEXT_SCALE = 1.15;

export const useSignsFit = () => useFontScale() <= SIGNS_TEXT_SCALE;

/** The calligraphed name, large and faint in a card's corner. Hidden if the text is enlarged. */
export const CornerName = (props: Pick<SurahNameProps, 'surah' | 'style'>) =>
  useSignsFit() ? <SurahName decorative {...props} /> : null;

type JuzNameProps = { juz: number; label: string; style?: StyleProp<TextStyle> };

export const JuzName = memo(({ juz, label, style }: JuzNameProps) => (
  <PlainText
    numberOfLines={1}
    allowFontScaling={false}
    role="img"
    aria-label={label}
    style={[styles.juz, style]}
  >
    {juzNameText(juz)}
  </PlainText>
));

const styles = StyleSheet.create({
  head: {
    marginTop: -ABOVE,
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'space-between',
    columnGap: 14,
    overflow: 'hidden',
  },
  words: { maxWidth: '100%', paddingTop: ABOVE },
  large: { fontSize: 38, lineHeight: 44 },
  sign: { fontSize: 52, opacity: 0.45 },
  surah: { fontFamily: SURAH_NAME_FONT, color: color.gold },
  juz: { fontFamily: QURAN_COMMON_FONT, color: color.goldLine },
});
