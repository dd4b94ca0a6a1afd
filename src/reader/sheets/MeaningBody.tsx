import { Pressable, StyleSheet, View } from 'react-native';
import { layerDir } from '@/core/document/layers';
import { type AyahRef, ayahNumbers, pagePortions } from '@/core/quran/units';
import { Text } from '@/src/platform/text';
import { ink } from '@/src/quran/inks';
import { quranText } from '@/src/quran/text';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { directionStyle } from '../direction-style';

type Props = { page: number; meaningLayer: string; onGo: (to: AyahRef) => void };

/** The translation of a page, ayah by ayah. */
export function MeaningBody({ page, meaningLayer, onGo }: Props) {
  const { number } = useI18n();
  const direction = directionStyle(layerDir(meaningLayer), 18);
  const ayahs = pagePortions(page).flatMap((portion) =>
    ayahNumbers(portion).map((ayah) => ({ surah: portion.surah, ayah })),
  );
  return ayahs.map(({ surah, ayah }) => (
    <Pressable
      key={`${surah}:${ayah}`}
      role="button"
      onPress={() => onGo({ surah, ayah })}
      style={({ pressed }) => [styles.row, pressed && { opacity: 0.7 }]}
    >
      <Text style={[text.figure, styles.number]}>{`${number(surah)}:${number(ayah)}`}</Text>
      <View style={styles.words}>
        <Text style={[text.lead, direction]}>{quranText.ayah(meaningLayer, surah, ayah)}</Text>
      </View>
    </Pressable>
  ));
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    gap: 12,
    paddingVertical: 12,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: ink.rule,
  },
  number: { minWidth: 62, color: color.goldLine },
  words: { flex: 1, minWidth: 0 },
});
