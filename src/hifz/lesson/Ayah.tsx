import { Text as Run, type StyleProp, StyleSheet, type TextStyle } from 'react-native';
import type { Words } from '@/core/hifz/course';
import { mushafAyah, mushafNumber, tokenText } from '@/core/quran/script-verse';
import { ayahMark } from '@/core/quran/words';
import { Text } from '@/src/platform/text';
import { MUSHAF_FONT } from '@/src/quran/fonts';
import { tokenRuns } from '@/src/quran/script-text';
import { quranText } from '@/src/quran/text';
import { useLayout } from '@/src/ui/layout';
import { color, font } from '@/src/ui/theme';

const LEADING = 2.05;
const FAINT = { color: 'rgba(246, 236, 216, 0.3)' };
const LIT = { color: color.aqua };

/** As recitations count them, signs too. */
export const plainWords = (surah: number, ayah: number) =>
  quranText.ayah('ar', surah, ayah).split(' ').filter(Boolean);

type Props = {
  surah: number;
  from: number;
  to: number;
  /** The others are faint. */
  only?: Words;
  /** The word that is heard, from 1. */
  heard?: { ayah: number; word: number } | null;
  size?: number;
  style?: StyleProp<TextStyle>;
};

/** Ayahs in the script of the mushaf, one after the other. */
export function Ayahs({ surah, from, to, only, heard, size, style }: Props) {
  const { kind } = useLayout();
  const fontSize = size ?? (kind === 'tablet' ? 36 : 31);
  return (
    <Text style={[styles.text, { fontSize, lineHeight: Math.round(fontSize * LEADING) }, style]}>
      {Array.from({ length: to - from + 1 }, (_, at) => from + at).map((ayah) => {
        const { tokens } = mushafAyah(quranText, surah, ayah, plainWords(surah, ayah));
        const mark = mushafNumber(quranText, surah, ayah);
        return (
          <Run key={ayah}>
            {ayah > from && ' '}
            {only || heard?.ayah === ayah
              ? tokenRuns(tokens, (at) => {
                  if (heard?.ayah === ayah && heard.word === at + 1) return LIT;
                  return only && (at < only.from || at >= only.to) ? FAINT : undefined;
                })
              : tokenText(tokens)}
            <Run style={[styles.mark, !mark && { fontFamily: font.arabic }]}>
              {`\u00a0${mark || ayahMark(ayah)}`}
            </Run>
          </Run>
        );
      })}
    </Text>
  );
}

const styles = StyleSheet.create({
  text: { fontFamily: MUSHAF_FONT, color: color.cream, textAlign: 'center', writingDirection: 'rtl' },
  mark: { color: color.gold },
});
