import { useLocalSearchParams } from 'expo-router';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { firstStopOfAyah, lessonCourse, type Stop } from '@/core/hifz/course';
import { LESSON_STEPS, type LessonKind, lessonHead, lessonKind } from '@/core/hifz/lesson-view';
import { progressFor, reportMark } from '@/core/hifz/records';
import type { Portion } from '@/core/quran/units';
import { Text } from '@/src/platform/text';
import { useQuranFonts } from '@/src/quran/fonts';
import { useLayers } from '@/src/quran/text';
import { Scene } from '@/src/stage/Scene';
import { goBackOrHome } from '@/src/state/openers';
import { settings } from '@/src/state/settings';
import { Button } from '@/src/ui/controls/Button';
import { TextLink } from '@/src/ui/controls/TextLink';
import { useI18n } from '@/src/ui/i18n';
import { useLayout } from '@/src/ui/layout';
import { text } from '@/src/ui/text-styles';
import { useListeningCheck } from '../aid';
import { hifz, useHifzDay } from '../hifz';
import { wordsOfAyah } from './Ayahs';
import { DoneStep, OverruleButton } from './DoneStep';
import { BottomBar, lessonStyles, StepBody, TopBar } from './frame';
import { MeaningSwitch } from './MeaningSwitch';
import { Opening } from './Opening';
import { PracticeCard } from './PracticeCard';
import { ReadStep } from './ReadStep';
import { SelfMark } from './SelfMark';
import { StepStrip } from './StepStrip';
import { useMarking } from './use-marking';
import { downloadLessonSound } from './use-opening-sound';

/** The day's new lesson, or one of its revisions, from the opening to the mark. */
export function LessonScreen() {
  const kind = lessonKind(useLocalSearchParams<{ kind?: string }>().kind);
  const day = useHifzDay();
  const { t } = useI18n();
  // Keeps the lesson that was begun: the day's plan moves on as soon as it is learned.
  const [begun] = useState(() => {
    const parts = kind === 'new' ? (day.lesson ? [day.lesson] : []) : day[kind];
    const start = kind === 'new' && day.lesson && progressFor({ at: day.progress }, day.lesson, day.day);
    return { parts, begunAt: new Date(), start: start || { step: 0, index: 0 } };
  });
  const texts = useLayers(['ar', 'ar-madinah']) !== 'coming';
  useLayers(['en']);
  const fonts = useQuranFonts();
  return (
    <View testID="hifz.lesson.screen" style={styles.screen}>
      <Scene dim />
      {begun.parts.length === 0 ? (
        <>
          <TopBar title={t('hifz.title')} back={t('hifzLesson.back')} onBack={goBackOrHome} />
          <StepBody bar={<Button label={t('hifz.done')} onPress={goBackOrHome} style={lessonStyles.grow} />}>
            <Text style={[text.lead, lessonStyles.centred, styles.empty]}>
              {t(kind === 'new' ? 'hifzSide.lesson.none.detail' : 'hifzLesson.empty')}
            </Text>
          </StepBody>
        </>
      ) : (
        texts && fonts && <Lesson kind={kind} day={day} {...begun} />
      )}
    </View>
  );
}

type Props = {
  kind: LessonKind;
  day: ReturnType<typeof useHifzDay>;
  parts: readonly Portion[];
  begunAt: Date;
  /** Where the user left today's lesson: 1 among its ayahs, 2 at the whole, 3 at the recitation. */
  start: { step: number; index: number };
};

type LessonStep = 'opening' | 'read' | 'learn' | 'recite' | 'done';

const STEP_OF_PROGRESS: readonly LessonStep[] = ['read', 'learn', 'learn', 'recite'];
/** The place of each kind of stop among `LESSON_STEPS`. */
const STRIP_PLACE: Record<Stop['kind'], number> = { breath: 1, ayah: 1, join: 2, whole: 3 };

function Lesson({ kind, day, parts, begunAt, start }: Props) {
  const i18n = useI18n();
  const { t } = i18n;
  const { compact } = useLayout();
  const { bottom } = useSafeAreaInsets();
  const [lesson] = parts;
  const { repeats, breathGroups } = settings.use((all) => all.hifz);
  const Check = useListeningCheck();
  const hasListener = Check !== undefined;
  const [byHand, setByHand] = useState(false);
  const listens = hasListener && !byHand;

  const [step, setStep] = useState<LessonStep>('opening');
  const [stop, setStop] = useState<Stop | null>(null);
  const [dark, setDark] = useState(false);
  /** Ends the check that is running. */
  const endCheck = useRef<(() => void) | null>(null);
  const onRunning = useCallback((end: (() => void) | null) => {
    endCheck.current = end;
  }, []);
  const course = useMemo(
    () => lessonCourse(lesson, (ayah) => wordsOfAyah(lesson.surah, ayah), { repeats, breathGroups }),
    [lesson, repeats, breathGroups],
  );

  const sounds = kind === 'new' || hasListener;
  useEffect(() => {
    if (sounds) downloadLessonSound(lesson.surah);
  }, [sounds, lesson.surah]);

  const keep = (at: number, index = 0) => {
    const { surah, from, to } = lesson;
    if (kind === 'new') hifz.keepStep({ surah, from, to, day: day.day, step: at, index });
  };
  const toRecite = () => {
    keep(3);
    setStep('recite');
  };
  const toListener = () => {
    marking.goOn();
    setByHand(false);
  };
  const begin = () => setStep(kind === 'new' ? STEP_OF_PROGRESS[start.step] : 'recite');

  const marking = useMarking(kind, parts, begunAt, () => setStep('done'));
  const { part, marks, result, overruled } = marking;
  const last = part === parts.length - 1;

  const head = lessonHead({ kind, parts, part: step === 'recite' && listens ? part : null }, i18n);
  const at = { opening: -1, read: 0, learn: stop ? STRIP_PLACE[stop.kind] : 1, recite: 4, done: 5 }[step];
  const strip = kind === 'new' && (
    <StepStrip steps={LESSON_STEPS.map((each) => t(`hifzLesson.step.${each}`))} at={at} bare={compact} />
  );
  return (
    <>
      {!dark && (
        <TopBar
          {...head}
          back={t('hifzLesson.back')}
          onBack={() => (endCheck.current ?? goBackOrHome)()}
          strip={strip}
          right={kind === 'new' && <MeaningSwitch />}
        />
      )}
      {step === 'opening' && <Opening lesson={parts[part]} onBegin={begin} />}
      {step === 'read' && <ReadStep lesson={lesson} onRead={() => setStep('learn')} />}
      {step === 'learn' && (
        <PracticeCard
          surah={lesson.surah}
          course={course}
          start={start.step === 2 ? course.length - 1 : firstStopOfAyah(course, start.index)}
          onStop={(now) => {
            setStop(now);
            if (now.kind === 'whole') keep(2);
            else keep(1, now.index);
          }}
          onDone={toRecite}
        />
      )}
      {step === 'recite' && !listens && (
        <SelfMark
          parts={parts}
          ticked={marking.ticked}
          onTick={marking.tick}
          onMark={marking.finish}
          onListener={hasListener ? toListener : undefined}
        />
      )}
      {step === 'recite' && Check && listens && (
        <>
          <Check
            portion={parts[part]}
            onReport={(report) => marking.report(reportMark(report))}
            onDark={setDark}
            onRunning={onRunning}
            next={marking.next}
          />
          {!dark && !marks[part] && (
            // Moves up into the space that the bar above it leaves for the system's.
            <View style={{ marginTop: -bottom, paddingBottom: bottom }}>
              <TextLink label={t('hifzLesson.selfMark')} onPress={() => setByHand(true)} />
            </View>
          )}
          {!dark && marks[part] && last && marking.stumbled && (
            <BottomBar>
              <OverruleButton onPress={marking.overrule} />
            </BottomBar>
          )}
        </>
      )}
      {step === 'done' && (
        <DoneStep
          kind={kind}
          parts={parts}
          mark={result}
          overruled={overruled}
          next={day.lesson}
          onOverrule={hasListener ? marking.overrule : undefined}
          onClose={goBackOrHome}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  empty: { paddingVertical: 60 },
});
