import { useLocalSearchParams } from 'expo-router';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { quranLayers } from '@/core/content/list';
import { SCRIPT_LAYER } from '@/core/quran/script-verse';
import { type CuratedVerse, curatedVerses } from '@/core/quran/verses';
import { verseDetailView } from '@/core/quran-tab/verse-detail';
import { Text } from '@/src/platform/text';
import { AyahText, useReadersScript } from '@/src/quran/AyahText';
import { useLayers } from '@/src/quran/text';
import { Scene } from '@/src/stage/Scene';
import { useView } from '@/src/state/use-view';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { usePageStyle } from '@/src/ui/layout';
import { NotFound } from '@/src/ui/NotFound';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

/** A verse of the day with its surah and its sources. */
export function VerseScreen() {
  const { ref } = useLocalSearchParams<{ ref?: string }>();
  const verse = curatedVerses().find((each) => each.ref === ref);
  if (!verse) return <NotFound />;
  return (
    <View style={styles.screen}>
      <Scene dim />
      <Verse verse={verse} />
    </View>
  );
}

function Verse({ verse }: { verse: CuratedVerse }) {
  const { t } = useI18n();
  const { bottom } = useSafeAreaInsets();
  const page = usePageStyle();
  const view = useView((_, settings, i18n) => verseDetailView(verse, settings, i18n), [verse]);
  const script = SCRIPT_LAYER[useReadersScript()];
  const source = useLayers([script]) === 'ready' && quranLayers().find(({ id }) => id === script)?.source;
  const [plainSource, ...others] = view.sources;
  const arabicSource = source
    ? t('quran.sourceArabic', { name: source.name, url: source.url.replace(/^https?:\/\//, '') })
    : plainSource;
  return (
    <ScrollView testID="verse" contentContainerStyle={[page, styles.content, { paddingBottom: 32 + bottom }]}>
      <Text role="heading" style={[text.heading, styles.centred]}>
        {view.surahTitle}
      </Text>
      <Text style={[text.detail, styles.centred]}>{view.surahInfo}</Text>
      <Glass style={styles.panel}>
        <AyahText verse={verse} size={SIZES[view.size]} style={styles.arabic} />
        {view.translation && <Text style={[text.lead, styles.centred]}>{view.translation}</Text>}
        <Text style={[text.label, styles.centred]}>{view.reference}</Text>
      </Glass>
      {[arabicSource, ...others].map((line) => (
        <Text key={line} style={[text.fine, styles.centred]}>
          {line}
        </Text>
      ))}
    </ScrollView>
  );
}

const SIZES = { large: 34, medium: 30, small: 26 };

const styles = StyleSheet.create({
  screen: { flex: 1 },
  content: { gap: 8, padding: 18 },
  centred: { textAlign: 'center' },
  panel: { gap: 18, marginVertical: 14, padding: 24 },
  arabic: { color: color.gold },
});
