import { router, useLocalSearchParams } from 'expo-router';
import { useContext, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { drillCourse } from '@/core/hifz/course';
import { parseDrill, withLearnedUpTo } from '@/core/hifz/drill';
import {
  dayLine,
  type HifzParams,
  nextPart,
  parseDay,
  parseUnit,
  partLine,
  portionParams,
  portionText,
  unitParams,
} from '@/core/hifz/route';
import { Text } from '@/src/platform/text';
import { useQuranFonts } from '@/src/quran/fonts';
import { useLayers } from '@/src/quran/text';
import { Scene } from '@/src/stage/Scene';
import { goBackOrHome } from '@/src/state/openers';
import { settings } from '@/src/state/settings';
import { BalancedText } from '@/src/ui/BalancedText';
import { Button } from '@/src/ui/controls/Button';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { ListeningAidContext } from '../aid';
import { wordsOfAyah } from './Ayahs';
import { lessonStyles, StepBody, TopBar } from './frame';
import { PracticeCard } from './PracticeCard';

type Params = HifzParams & { list?: string; then?: string };

/** Practises chosen ayahs outside the day's lesson. */
export function LearnScreen() {
  const params = useLocalSearchParams<Params>();
  const ready = useLayers(['ar', 'ar-madinah']) !== 'coming';
  useLayers(['en']);
  const fonts = useQuranFonts();
  return (
    <View testID="hifz.learn" style={styles.screen}>
      <Scene dim />
      {ready && fonts && <Learn key={JSON.stringify(params)} params={params} />}
    </View>
  );
}

function Learn({ params }: { params: Params }) {
  const i18n = useI18n();
  const { t, count } = i18n;
  const [step, setStep] = useState<'idle' | 'learn' | 'done'>('idle');
  /** No ayah was skipped. */
  const [learned, setLearned] = useState(false);
  const [drill] = useState(() => parseDrill(params));
  const unit = parseUnit(params);
  const { repeats, breathGroups, joinRepeats } = settings.use(({ hifz }) => hifz);
  const today = dayLine(parseDay(params), i18n);
  const now = t(learned ? 'hifz.learn.done' : 'hifz.learn');
  const course = useMemo(() => {
    const wordsOf = (ayah: number) => wordsOfAyah(drill.surah, ayah);
    return drillCourse(drill.ayahs, wordsOf, { repeats, breathGroups, joinRepeats });
  }, [drill, repeats, breathGroups, joinRepeats]);

  const done = (ayahs: readonly number[]) => {
    settings.update((now) => ({ ...now, hifz: withLearnedUpTo(now.hifz, drill, ayahs) }));
    setLearned(drill.ayahs.every((ayah) => ayahs.includes(ayah)));
    setStep('done');
  };
  const learning = step === 'learn';
  return (
    <>
      <TopBar
        title={portionText(drill, i18n)}
        subtitle={today ? `${today} · ${now}` : now}
        back={t('hifz.title')}
        onBack={() => (learning ? setStep('idle') : goBackOrHome())}
      />
      {learning && <PracticeCard drill surah={drill.surah} course={course} start={0} onDone={done} />}
      {!learning && (
        <StepBody
          says={learned ? t('hifz.learn.done') : undefined}
          bar={
            step === 'done' ? (
              <>
                <Button outlined label={t('hifz.done')} onPress={goBackOrHome} style={lessonStyles.grow} />
                <NextButton params={params} />
              </>
            ) : (
              <Button
                icon="play"
                label={t('hifz.start')}
                onPress={() => setStep('learn')}
                style={lessonStyles.grow}
                testID="hifz.learn.start"
              />
            )
          }
        >
          <View style={[lessonStyles.card, styles.card]}>
            <BalancedText style={text.lead}>
              {learned ? t('hifz.learn.done') : t('hifz.learn.help', { times: count('time', repeats) })}
            </BalancedText>
            <Text style={[text.detail, lessonStyles.centred]}>{partLine(unit, i18n)}</Text>
          </View>
        </StepBody>
      )}
    </>
  );
}

/** Leads to the next part of the day, of the juz or of the page, or else to reciting it from memory. */
function NextButton({ params }: { params: Params }) {
  const i18n = useI18n();
  const { t } = i18n;
  const { Check } = useContext(ListeningAidContext);
  const next = params.then === '1' ? null : nextPart(params, 'learn', i18n);
  if (next) {
    return <Button label={next.label} onPress={() => router.replace(next.href)} style={lessonStyles.grow} />;
  }
  if (!Check) return null;
  const unit = parseUnit(params);
  const range = unit.portions.length > 0 ? unitParams(unit, 0) : portionParams(parseDrill(params));
  return (
    <Button
      icon="mic"
      label={t('hifz.learn.fromMemory')}
      onPress={() => router.replace({ pathname: '/hifz/tasmi', params: range })}
      style={lessonStyles.grow}
    />
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  card: { flexGrow: 1, justifyContent: 'center' },
});
