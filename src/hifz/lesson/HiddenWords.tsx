import { ScrollView, StyleSheet, View } from 'react-native';
import type { Stop } from '@/core/hifz/course';
import { ayahNumbers } from '@/core/quran/units';
import { ayahMark } from '@/core/quran/words';
import { Text } from '@/src/platform/text';
import { useI18n } from '@/src/ui/i18n';
import { useLayout } from '@/src/ui/layout';
import { text } from '@/src/ui/text-styles';
import { color, font } from '@/src/ui/theme';
import type { ListeningProgress } from '../aid';
import { HIFZ_GREEN } from '../parts';
import { wordsOfAyah } from './Ayahs';

/** Without it, the brackets around a number on its own face the wrong way. */
const RIGHT_TO_LEFT = '\u200f';

/** Draws a dash for each word, green once the user has recited it. */
export function HiddenWords({ surah, stop, heard }: { surah: number; stop: Stop; heard: ListeningProgress }) {
  const { t } = useI18n();
  const { kind, compact } = useLayout();
  const unit = kind === 'tablet' ? 6.5 : 5.5;
  const { breath } = stop;
  const said = (ayah: number, at: number) =>
    heard.listening && (ayah < heard.ayah || (ayah === heard.ayah && at < heard.words));
  return (
    <View
      accessible
      role="img"
      aria-label={t('hifzLesson.hidden')}
      style={[styles.dashes, compact && { paddingVertical: 4 }]}
    >
      {ayahNumbers(stop).flatMap((ayah) => [
        ...wordsOfAyah(surah, ayah).map((word, at) => (
          <View
            // biome-ignore lint/suspicious/noArrayIndexKey: a word is its place
            key={`${ayah}.${at}`}
            style={[
              styles.dash,
              { width: Math.min(64, Math.max(18, word.length * unit)) },
              said(ayah, at) && styles.said,
              breath && (at < breath.from || at >= breath.to) && { opacity: 0.25 },
            ]}
          />
        )),
        <Text key={ayah} style={styles.mark}>
          {`${RIGHT_TO_LEFT}${ayahMark(ayah)}${RIGHT_TO_LEFT}`}
        </Text>,
      ])}
    </View>
  );
}

type PromptProps = { surah: number } & NonNullable<ListeningProgress['prompt']>;

/** The next words, for a user who is stuck. */
export function Prompt({ surah, ayah, from, to, seconds }: PromptProps) {
  const { t, number } = useI18n();
  const words = wordsOfAyah(surah, ayah).slice(from, to).join(' ');
  return (
    <View style={styles.help}>
      <Text style={text.label}>
        {t('hifz.stalled', { seconds: t('settings.secondsValue', { n: number(Math.round(seconds)) }) })}
      </Text>
      <ScrollView style={styles.words}>
        <Text style={styles.prompt}>{words}</Text>
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  help: { alignItems: 'center', gap: 8, paddingTop: 8 },
  dashes: {
    flexDirection: 'row-reverse',
    flexWrap: 'wrap',
    justifyContent: 'center',
    alignItems: 'center',
    columnGap: 9,
    rowGap: 14,
    paddingVertical: 18,
  },
  dash: { height: 4, borderRadius: 2, backgroundColor: 'rgba(246, 236, 216, 0.45)' },
  said: { height: 6, borderRadius: 3, backgroundColor: HIFZ_GREEN },
  mark: { fontFamily: font.arabic, fontSize: 19, lineHeight: 34, color: color.goldLine },
  /** Three lines of a long ayah, which can be moved. */
  words: { flexGrow: 0, maxHeight: 186 },
  prompt: { fontFamily: font.arabic, fontSize: 32, lineHeight: 62, color: color.gold },
});
