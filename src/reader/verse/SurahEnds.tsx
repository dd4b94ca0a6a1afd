import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { madinahBasmala } from '@/core/quran/page-view';
import { SURAHS } from '@/core/quran/surahs';
import type { SurahView } from '@/core/reader/verse-view';
import type { I18n } from '@/core/text/i18n';
import { Text } from '@/src/platform/text';
import { ARABIC_TEXT } from '@/src/quran/arabic-props';
import { MUSHAF_FONT } from '@/src/quran/fonts';
import { SurahBand } from '@/src/quran/SurahBand';
import { quranText } from '@/src/quran/text';
import { BalancedText } from '@/src/ui/BalancedText';
import { Button } from '@/src/ui/controls/Button';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

/** Names the surah above its first ayah. */
export const SurahHead = memo(({ view, heard }: { view: SurahView; heard: boolean }) => (
  <View style={styles.header}>
    <SurahBand
      surah={view.surah}
      name={SURAHS[view.surah - 1].arabic}
      size={30}
      style={{ alignSelf: 'stretch' }}
    />
    <BalancedText style={text.label}>{view.subtitle}</BalancedText>
    {view.basmala !== '' && (
      <Text style={[styles.basmala, heard && { color: color.aqua }]} {...ARABIC_TEXT}>
        {madinahBasmala(quranText) || view.basmala}
      </Text>
    )}
  </View>
));

/** Opens the next surah, and names the sources of the texts. */
export const SurahFoot = memo(
  ({ view, i18n, onNext }: { view: SurahView; i18n: I18n; onNext: () => void }) => {
    const next = SURAHS[view.surah]; // surah numbers start at 1
    return (
      <View style={styles.footer}>
        {next && <Button label={i18n.t('reader.next', { surah: next.name })} onPress={onNext} />}
        <Text style={[text.fine, styles.centred]}>{view.credit}</Text>
      </View>
    );
  },
);

const styles = StyleSheet.create({
  header: { alignItems: 'center', gap: 10, paddingTop: 8, paddingBottom: 6 },
  basmala: {
    fontFamily: MUSHAF_FONT,
    fontSize: 29,
    lineHeight: 58,
    textAlign: 'center',
    writingDirection: 'rtl',
    color: color.cream,
  },
  footer: { alignItems: 'center', gap: 28, paddingTop: 36 },
  centred: { textAlign: 'center' },
});
