import { useContext, useEffect, useEffectEvent } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Stop } from '@/core/hifz/course';
import { drillNotes } from '@/core/hifz/drill';
import type { Recital } from '@/core/player/ayah-recite';
import type { I18n } from '@/core/text/i18n';
import { Text } from '@/src/platform/text';
import { quranText } from '@/src/quran/text';
import { settings } from '@/src/state/settings';
import { Button } from '@/src/ui/controls/Button';
import { TextLink } from '@/src/ui/controls/TextLink';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { LiveText } from '@/src/ui/LiveRegion';
import { useLayout } from '@/src/ui/layout';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { ListeningAidContext } from '../aid';
import { RoundIconButton } from '../parts';
import { AyahChips } from './AyahChips';
import { Ayahs } from './Ayahs';
import { Beads } from './Beads';
import { lessonStyles, StepBody } from './frame';
import { HiddenWords, Prompt } from './HiddenWords';
import { usePractice } from './use-practice';

type Props = {
  surah: number;
  course: readonly Stop[];
  start: number;
  onStop?: (stop: Stop) => void;
  onDone: (learned: readonly number[]) => void;
  /** For chosen ayahs: the recitation starts by itself after the audio, and an ayah can be skipped. */
  drill?: boolean;
};

/** Plays an ayah, then has the user recite it from memory until it went well often enough. */
export function PracticeCard({ surah, course, start, onStop, onDone, drill }: Props) {
  const i18n = useI18n();
  const { t, number } = i18n;
  const { compact } = useLayout();
  const { ListeningNote } = useContext(ListeningAidContext);
  const { who, showMeaning } = settings.use(({ hifz }) => hifz);
  const { practice, at, stop, mode, clean, flash, recital, heard, peeking, setPeeking } = usePractice({
    surah,
    course,
    start,
    onDone,
    recitesAfterListening: drill,
  });
  const notes = drill && drillNotes(course, at, i18n);
  const notify = useEffectEvent((now: Stop) => onStop?.(now));
  useEffect(() => {
    notify(stop);
  }, [stop]);

  const { kind, from, to, breath, target } = stop;
  const listens = mode === 'listen';
  const alone = kind === 'breath' || kind === 'ayah';
  const meaning = showMeaning && alone && quranText.ayah('en', surah, from);
  const silence = noSoundText(recital, i18n) ?? (heard.loading ? t('hifzR2.loading.listener') : null);
  const prompt = !peeking && heard.prompt;
  return (
    <StepBody
      barOf={`${mode} ${clean}`} // a tap right after the app has counted meant the same repetition
      foot={prompt && <Prompt surah={surah} {...prompt} />}
      bar={
        listens ? (
          <>
            <Button
              outlined
              icon="retry"
              label={t('hifz.again')}
              onPress={() => practice.playAgain()}
              style={lessonStyles.grow}
            />
            <Button
              icon="mic"
              label={t('hifzLesson.nowMe')}
              onPress={() => practice.recite()}
              style={lessonStyles.grow}
              testID="hifz.nowMe"
            />
          </>
        ) : (
          <>
            <RoundIconButton
              icon="eye"
              label={t('hifzLesson.peek')}
              onPressIn={() => setPeeking(true)}
              onPressOut={() => setPeeking(false)}
              testID="hifz.peek"
            />
            <Button
              icon="check"
              label={t('hifzLesson.recited')}
              onPress={() => practice.markClean()}
              style={lessonStyles.grow}
              testID="hifz.recited"
            />
            <RoundIconButton icon="ear" label={t('hifzLesson.hear')} onPress={() => practice.playAgain()} />
          </>
        )
      }
    >
      {kind !== 'whole' && (
        <AyahChips course={course} at={stop.index} onGo={(index) => practice.toAyah(index)} />
      )}
      <View
        testID="hifz.card"
        style={[lessonStyles.card, styles.card, compact && styles.low, flash && FLASH_STYLE[flash]]}
      >
        <View style={styles.head}>
          <Icon name={listens ? 'ear' : 'mic'} size={16} color={color.goldLine} />
          <LiveText style={[text.label, styles.headText]}>{headingOf(stop, listens, i18n)}</LiveText>
        </View>
        {listens && <Ayahs surah={surah} from={from} to={to} only={breath} heard={recital.word} />}
        {!listens && peeking && <Ayahs surah={surah} from={from} to={to} only={breath} />}
        {!listens && !peeking && <HiddenWords surah={surah} stop={stop} heard={heard} />}
        {meaning && <Text style={[text.body, lessonStyles.centred]}>{meaning}</Text>}
        {silence ? (
          <Text style={[text.help, lessonStyles.centred, recital.failed && { color: color.gold }]}>
            {silence}
          </Text>
        ) : (
          listens && <Text style={[text.help, lessonStyles.centred]}>{t('hifzLesson.listen.note')}</Text>
        )}
        {!listens && (
          <View style={styles.counts}>
            {flash && (
              <LiveText style={[text.body, lessonStyles.centred, { color: FLASH_COLOR[flash] }]}>
                {t(flash === 'slip' ? 'hifz.learn.notClean' : 'hifzLesson.flash.stall')}
              </LiveText>
            )}
            <Beads done={clean} of={target} />
            <LiveText style={text.detail}>
              {t('hifz.learn.clean', { n: number(clean), of: number(target) })}
            </LiveText>
            {heard.listening && <Text style={text.label}>{t('hifz.listening')}</Text>}
          </View>
        )}
      </View>
      {notes && (
        <View style={styles.counts}>
          <Text style={text.detail}>{notes.place}</Text>
          {notes.next && <Text style={[text.help, lessonStyles.centred]}>{notes.next}</Text>}
          <TextLink label={t('hifz.learn.skip')} onPress={() => practice.skip()} testID="hifz.skip" />
        </View>
      )}
      {kind === 'whole' && (
        <Text style={[text.help, lessonStyles.centred]}>
          {t('hifzLesson.whole.note', { ayahs: i18n.count('ayah', to - from + 1) })}
        </Text>
      )}
      {!listens &&
        (who !== 'child' && ListeningNote ? (
          <ListeningNote />
        ) : (
          <Text style={[text.help, lessonStyles.centred]}>
            {t(who === 'child' ? 'hifzLesson.note.parent' : 'hifzLesson.note.self')}
          </Text>
        ))}
    </StepBody>
  );
}

/** Says why there is no sound, or null. */
function noSoundText({ status, failed }: Recital, { t }: I18n): string | null {
  if (status === 'fetching') return t('hifzR2.loading.sound');
  return failed && status === 'idle' ? t('hifzR2.sound.failed') : null;
}

function headingOf({ kind, from, to, breath }: Stop, listens: boolean, { t, number }: I18n): string {
  if (kind === 'whole') return t('hifzLesson.whole.head');
  if (kind === 'join') return t('hifzLesson.join.head', { from: number(from), to: number(to) });
  const head = t(listens ? 'hifzLesson.ayah.listen' : 'hifzLesson.ayah.you', { n: number(from) });
  if (!breath) return head;
  return `${head} · ${t('hifz.learn.breath', { n: number(breath.n), of: number(breath.of) })}`;
}

const FLASH_COLOR = { slip: color.error, stall: color.gold };
const FLASH_STYLE = { slip: { borderColor: color.error }, stall: { borderColor: color.gold } };

const styles = StyleSheet.create({
  card: { flexGrow: 1, justifyContent: 'center' },
  low: { gap: 4, paddingVertical: 10 },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8 },
  headText: { flexShrink: 1, textAlign: 'center' },
  counts: { alignItems: 'center', gap: 8 },
});
