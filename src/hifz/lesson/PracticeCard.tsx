import { useContext, useEffect, useEffectEvent, useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { Stop } from '@/core/hifz/course';
import type { Recital } from '@/core/player/ayah-recite';
import { ayahMark } from '@/core/quran/words';
import type { I18n } from '@/core/text/i18n';
import { Text } from '@/src/platform/text';
import { quranText } from '@/src/quran/text';
import { settings } from '@/src/state/settings';
import { Button } from '@/src/ui/controls/Button';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { useLayout } from '@/src/ui/layout';
import { Tap } from '@/src/ui/Tap';
import { Told } from '@/src/ui/Told';
import { text } from '@/src/ui/text-styles';
import { color, font } from '@/src/ui/theme';
import { type Heard, ListeningAidContext } from '../aid';
import { Beads, HIFZ_GREEN, Round } from '../kit';
import { Ayahs, plainWords } from './Ayah';
import { lessonLook, StepBody } from './frame';
import { usePractice } from './use-practice';

type Props = {
  surah: number;
  course: readonly Stop[];
  start: number;
  onStop?: (stop: Stop) => void;
  onDone: () => void;
};

/** Learning by heart: the reciter shows it, then it is said from memory until it has gone well often enough. */
export function PracticeCard({ surah, course, start, onStop, onDone }: Props) {
  const i18n = useI18n();
  const { t, number } = i18n;
  const { compact } = useLayout();
  const { EarNote } = useContext(ListeningAidContext);
  const { who, showMeaning } = settings.use(({ hifz }) => hifz);
  const { practice, stop, mode, clean, flash, recital, heard, peeking, setPeeking } = usePractice({
    surah,
    course,
    start,
    onDone,
  });
  const tell = useEffectEvent((now: Stop) => onStop?.(now));
  useEffect(() => {
    tell(stop);
  }, [stop]);

  const { kind, from, to, breath, target } = stop;
  const listens = mode === 'listen';
  const alone = kind === 'breath' || kind === 'ayah';
  const meaning = showMeaning && alone && quranText.ayah('en', surah, from);
  const silence = silenceOf(recital, i18n) ?? (heard.loading ? t('hifzR2.loading.listener') : null);
  const prompt = !peeking && heard.prompt;
  return (
    <StepBody
      barOf={mode}
      bar={
        listens ? (
          <>
            <Button
              ghost
              icon="retry"
              label={t('hifz.again')}
              onPress={() => practice?.hear()}
              style={lessonLook.grow}
            />
            <Button
              icon="mic"
              label={t('hifzLesson.nowMe')}
              onPress={() => practice?.recite()}
              style={lessonLook.grow}
              testID="hifz.nowMe"
            />
          </>
        ) : (
          <>
            <Round
              icon="eye"
              label={t('hifzLesson.peek')}
              onPressIn={() => setPeeking(true)}
              onPressOut={() => setPeeking(false)}
              testID="hifz.peek"
            />
            <Button
              icon="check"
              label={t('hifzLesson.recited')}
              onPress={() => practice?.recited()}
              style={lessonLook.grow}
              testID="hifz.recited"
            />
            <Round icon="ear" label={t('hifzLesson.hear')} onPress={() => practice?.hear()} />
          </>
        )
      }
    >
      {kind !== 'whole' && (
        <AyahChips course={course} at={stop.index} onGo={(index) => practice?.toAyah(index)} />
      )}
      <View
        testID="hifz.card"
        style={[lessonLook.card, styles.card, compact && styles.low, flash && FLASH[flash]]}
      >
        <View style={styles.head}>
          <Icon name={listens ? 'ear' : 'mic'} size={16} color={color.goldLine} />
          <Told style={[text.label, styles.headText]}>{headOf(stop, listens, i18n)}</Told>
        </View>
        {listens && <Ayahs surah={surah} from={from} to={to} only={breath} heard={recital.word} />}
        {!listens && peeking && <Ayahs surah={surah} from={from} to={to} only={breath} />}
        {!listens && !peeking && <Hidden surah={surah} stop={stop} heard={heard} />}
        {meaning && <Text style={[text.body, lessonLook.centred]}>{meaning}</Text>}
        {silence ? (
          <Text style={[text.help, lessonLook.centred, recital.failed && { color: color.gold }]}>
            {silence}
          </Text>
        ) : (
          listens && <Text style={[text.help, lessonLook.centred]}>{t('hifzLesson.listen.note')}</Text>
        )}
        {!listens && (
          <View style={styles.counts}>
            {prompt && <Prompt surah={surah} {...prompt} />}
            {flash && (
              <Told style={[text.body, lessonLook.centred, { color: INK[flash] }]}>
                {t(flash === 'slip' ? 'hifz.learn.notClean' : 'hifzLesson.flash.stall')}
              </Told>
            )}
            <Beads done={clean} of={target} />
            <Told style={text.detail}>{t('hifz.learn.clean', { n: number(clean), of: number(target) })}</Told>
            {heard.listening && <Text style={text.label}>{t('hifz.listening')}</Text>}
          </View>
        )}
      </View>
      {kind === 'whole' && (
        <Text style={[text.help, lessonLook.centred]}>
          {t('hifzLesson.whole.note', { ayahs: i18n.count('ayah', to - from + 1) })}
        </Text>
      )}
      {!listens &&
        (who !== 'child' && EarNote ? (
          <EarNote />
        ) : (
          <Text style={[text.help, lessonLook.centred]}>
            {t(who === 'child' ? 'hifzLesson.note.parent' : 'hifzLesson.note.self')}
          </Text>
        ))}
    </StepBody>
  );
}

/** Why the reciter isn't heard. */
function silenceOf({ status, failed }: Recital, { t }: I18n): string | null {
  if (status === 'fetching') return t('hifzR2.loading.sound');
  return failed && status === 'idle' ? t('hifzR2.sound.failed') : null;
}

function headOf({ kind, from, to, breath }: Stop, listens: boolean, { t, number }: I18n): string {
  if (kind === 'whole') return t('hifzLesson.whole.head');
  if (kind === 'join') return t('hifzLesson.join.head', { from: number(from), to: number(to) });
  const head = t(listens ? 'hifzLesson.ayah.listen' : 'hifzLesson.ayah.you', { n: number(from) });
  if (!breath) return head;
  return `${head} · ${t('hifz.learn.breath', { n: number(breath.n), of: number(breath.of) })}`;
}

/** With the gap after it. */
const CHIP = 52;
/** What stays in sight before the ayah that is learned. */
const CHIPS_BEFORE = 120;

type ChipsProps = { course: readonly Stop[]; at: number; onGo: (index: number) => void };

/** The ayahs of the lesson: those before are done, and any can be gone to. */
function AyahChips({ course, at, onGo }: ChipsProps) {
  const { t, number } = useI18n();
  const ayahs = course.filter(({ kind }) => kind === 'ayah');
  const row = useRef<ScrollView>(null);
  useEffect(() => row.current?.scrollTo({ x: Math.max(0, at * CHIP - CHIPS_BEFORE) }), [at]);
  return (
    <ScrollView
      ref={row}
      horizontal
      showsHorizontalScrollIndicator={false}
      style={styles.chipRow}
      contentContainerStyle={styles.chips}
    >
      {ayahs.map(({ index, from }) => (
        <Tap
          key={index}
          aria-label={t('hifzR2.chip.go', { n: number(from) })}
          aria-selected={index === at}
          onPress={() => onGo(index)}
          style={[styles.chip, index < at && styles.chipDone, index === at && styles.chipNow]}
          pressedStyle={{ opacity: 0.7 }}
        >
          {index < at ? (
            <Icon name="check" size={16} color={HIFZ_GREEN} />
          ) : (
            <Text style={[text.chip, index === at && { color: color.aqua }]}>{number(from)}</Text>
          )}
        </Tap>
      ))}
    </ScrollView>
  );
}

/** Standing alone, a number has nothing that tells its brackets which way they face. */
const RIGHT_TO_LEFT = '\u200f';

/** One dash a word, green as far as the recitation has been heard. */
function Hidden({ surah, stop, heard }: { surah: number; stop: Stop; heard: Heard }) {
  const { t } = useI18n();
  const { kind, compact } = useLayout();
  const unit = kind === 'tablet' ? 6.5 : 5.5;
  const { from, to, breath } = stop;
  const said = (ayah: number, at: number) =>
    heard.listening && (ayah < heard.ayah || (ayah === heard.ayah && at < heard.words));
  return (
    <View
      accessible
      role="img"
      aria-label={t('hifzLesson.hidden')}
      style={[styles.dashes, compact && { paddingVertical: 4 }]}
    >
      {Array.from({ length: to - from + 1 }, (_, at) => from + at).flatMap((ayah) => [
        ...plainWords(surah, ayah).map((word, at) => (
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

type PromptProps = { surah: number } & NonNullable<Heard['prompt']>;

function Prompt({ surah, ayah, from, to, seconds }: PromptProps) {
  const { t, number } = useI18n();
  const words = plainWords(surah, ayah).slice(from, to).join(' ');
  return (
    <View style={styles.counts}>
      <Text style={text.label}>
        {t('hifz.stalled', { seconds: t('settings.secondsValue', { n: number(Math.round(seconds)) }) })}
      </Text>
      <Text style={styles.prompt}>{words}</Text>
    </View>
  );
}

const INK = { slip: color.error, stall: color.gold };
const FLASH = { slip: { borderColor: color.error }, stall: { borderColor: color.gold } };

const styles = StyleSheet.create({
  card: { flexGrow: 1, justifyContent: 'center' },
  low: { gap: 4, paddingVertical: 10 },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8 },
  headText: { flexShrink: 1, textAlign: 'center' },
  counts: { alignItems: 'center', gap: 8 },
  chipRow: { flexGrow: 0 },
  chips: { flexGrow: 1, justifyContent: 'center', gap: 8 },
  chip: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 22,
    borderColor: color.glassEdge,
  },
  chipDone: { borderColor: HIFZ_GREEN },
  chipNow: { borderColor: color.aqua, backgroundColor: 'rgba(111, 224, 239, 0.14)' },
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
  prompt: { fontFamily: font.arabic, fontSize: 32, lineHeight: 62, color: color.gold },
});
