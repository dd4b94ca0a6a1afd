import { memo, useState } from 'react';
import { PixelRatio, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { BAND_FRAME, bandGlyphSize, surahNameText } from '@/core/quran/glyphs';
import { color } from '@/src/ui/theme';
import { ARABIC_LABEL } from './arabic-props';
import { QURAN_COMMON_FONT, SURAH_NAME_FONT } from './fonts';
import { ink } from './inks';

type Props = {
  surah: number;
  /** Read out in place of the drawn name. */
  name: string;
  /** The size of the Arabic text around it. */
  size: number;
  height?: number;
  /** Its width, where the caller knows it before the first layout. */
  room?: number;
  /** How far it reaches past the text column on either side. */
  bleed?: number;
  style?: StyleProp<ViewStyle>;
};

const FRAME_OVER = 24;

/** The ornate band over a surah's first ayah. */
export const SurahBand = memo((props: Props) => {
  const { surah, name, size, height = size * 2.05, room = 0, bleed = 0, style } = props;
  const [laidOut, setLaidOut] = useState(0);
  const width = laidOut || room;
  const glyph = bandGlyphSize(width, height, PixelRatio.get());
  const band = { height, marginTop: size * 0.34, marginBottom: size * 0.2, marginHorizontal: -bleed };
  return (
    <View
      {...ARABIC_LABEL}
      role="heading"
      aria-label={name}
      onLayout={({ nativeEvent }) => setLaidOut(nativeEvent.layout.width)}
      style={[styles.band, band, style]}
    >
      {glyph > 0 && (
        <>
          <Text
            numberOfLines={1}
            allowFontScaling={false}
            aria-hidden
            style={[styles.frame, { fontSize: glyph, lineHeight: height }]}
          >
            {BAND_FRAME}
          </Text>
          <Text
            numberOfLines={1}
            allowFontScaling={false}
            aria-hidden
            style={[styles.name, { fontSize: 0.66 * glyph, lineHeight: height }]}
          >
            {surahNameText(surah, true)}
          </Text>
        </>
      )}
    </View>
  );
});

const styles = StyleSheet.create({
  band: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  // A text of one line is held inside its box, and the frame goes past the band's edges.
  frame: {
    position: 'absolute',
    top: 0,
    left: -FRAME_OVER,
    right: -FRAME_OVER,
    maxWidth: '200%',
    textAlign: 'center',
    fontFamily: QURAN_COMMON_FONT,
    color: color.goldLine,
  },
  name: { textAlign: 'center', fontFamily: SURAH_NAME_FONT, color: ink.band },
});
