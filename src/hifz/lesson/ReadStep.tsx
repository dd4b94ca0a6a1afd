import { StyleSheet, View } from 'react-native';
import { ayahNumbers, type Portion } from '@/core/quran/units';
import { Text } from '@/src/platform/text';
import { useAyahRecite } from '@/src/player/use-ayah-recite';
import { quranText } from '@/src/quran/text';
import { settings } from '@/src/state/settings';
import { Button } from '@/src/ui/controls/Button';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { Ayahs } from './Ayahs';
import { lessonStyles, StepBody } from './frame';

/** Has the user read the lesson before they learn it. */
export function ReadStep({ lesson, onRead }: { lesson: Portion; onRead: () => void }) {
  const { t, number } = useI18n();
  const meaning = settings.use(({ hifz }) => hifz.showMeaning) && quranText.has('en');
  const recital = useAyahRecite();
  const { surah, from, to } = lesson;
  const ayahs = ayahNumbers(lesson);
  const playing = recital.status !== 'idle';
  return (
    <StepBody
      says={t('hifzLesson.read.head')}
      bar={
        <>
          <Button
            outlined
            icon={playing ? 'stop' : 'ear'}
            label={t(playing ? 'hifz.learn.stop' : 'hifzLesson.hearIt')}
            onPress={() => recital.toggle(surah, from, to)}
            style={lessonStyles.grow}
          />
          <Button
            label={t('hifzLesson.read.done')}
            onPress={onRead}
            style={lessonStyles.grow}
            testID="hifz.read"
          />
        </>
      }
    >
      <View testID="hifz.text" style={lessonStyles.card}>
        <Text style={[text.label, lessonStyles.centred]}>{t('hifzLesson.read.head')}</Text>
        {ayahs.map((ayah) => (
          <View key={ayah} style={[styles.line, recital.word?.ayah === ayah && styles.heard]}>
            <Ayahs surah={surah} from={ayah} to={ayah} heard={recital.word} />
          </View>
        ))}
        {recital.failed && !playing && (
          <Text style={[text.help, lessonStyles.centred, { color: color.gold }]}>
            {t('hifzR2.sound.failed')}
          </Text>
        )}
      </View>
      {meaning &&
        ayahs.map((ayah) => (
          <View key={ayah} style={styles.meaning}>
            <Text style={[text.figure, styles.number]}>{number(ayah)}</Text>
            <Text style={[text.body, styles.words]}>{quranText.ayah('en', surah, ayah)}</Text>
          </View>
        ))}
    </StepBody>
  );
}

const styles = StyleSheet.create({
  line: { borderRightWidth: 3, borderColor: 'transparent', paddingRight: 8 },
  heard: { borderColor: color.aqua },
  meaning: { flexDirection: 'row', gap: 14, paddingHorizontal: 6 },
  number: { minWidth: 22, textAlign: 'right', color: color.goldLine },
  words: { flex: 1 },
});
