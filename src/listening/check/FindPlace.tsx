/*
 * Guides the user through finding a place by listening, in three states: an introduction with the
 * start button, a text while nothing is found, and the found surah and ayah to confirm. The flow's
 * phase separates the first state from the others, and the engine's surah and ayah separate the
 * last two. Confirming goes to the runner, while both buttons for choosing by hand lead to the
 * portion screen.
 */
import { router } from 'expo-router';
import { StyleSheet } from 'react-native';
import { surahName } from '@/core/player/texts';
import { lessonStyles, StepBody } from '@/src/hifz/lesson/frame';
import { Text } from '@/src/platform/text';
import { Button } from '@/src/ui/controls/Button';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { LiveText } from '@/src/ui/LiveRegion';
import { text } from '@/src/ui/text-styles';
import { ListeningProblem } from '../ListeningProblem';
import { MicrophoneNote } from '../MicrophoneNote';
import { ModelCard } from '../ModelCard';
import { StartButton } from './StartButton';
import type { Check } from './use-check';

/** Finds where the reciter has begun, and lets them confirm it. */
export function FindPlace({ flow }: { flow: Check }) {
  const { t, number } = useI18n();
  // Both must be above 0 to count as a found place; if either is 0, the listening text stays.
  const { surah, ayah } = flow.engine.use(({ surah, ayah }) => ({ surah, ayah }));
  const ready = flow.phase === 'ready';
  // Waits for the runner to finish before leaving, so the route doesn't change while the check is
  // still being ended. Replacing the route means that going back from the portion screen doesn't
  // return here.
  const choose = async () => {
    await flow.runner.finish();
    router.replace('/hifz/portion');
  };
  return (
    <StepBody
      barOf={flow.phase}
      bar={
        ready ? (
          <StartButton flow={flow} label={t('hifzR2.find.begin')} onPress={flow.runner.startFinding} />
        ) : (
          <Button outlined label={t('listen.stop')} onPress={flow.runner.finish} style={lessonStyles.grow} />
        )
      }
    >
      <ModelCard />
      <Glass style={styles.card} testID="check.finding">
        <Text style={text.label}>{t('hifz.find')}</Text>
        {ready ? (
          <>
            <Text style={text.lead}>{t('hifzR2.find.intro')}</Text>
            <Text style={text.help}>{t('hifzR2.find.mic')}</Text>
            <Button outlined label={t('hifzR2.find.choose')} onPress={choose} />
          </>
        ) : surah > 0 && ayah > 0 ? (
          <>
            <LiveText style={text.title}>
              {t('hifzR2.find.found', { surah: surahName(surah), ayah: number(ayah) })}
            </LiveText>
            <Text style={text.body}>{t('hifz.find.toEnd')}</Text>
            <Button label={t('hifzR2.find.yes')} onPress={flow.runner.confirmFound} testID="check.found" />
            <Button outlined label={t('hifzR2.find.no')} onPress={choose} />
            <Text style={text.help}>{t('hifzR2.find.counted')}</Text>
          </>
        ) : (
          <Text style={text.lead}>{t('hifz.find.listening')}</Text>
        )}
      </Glass>
      {flow.denied && <MicrophoneNote say="hifzR2.find.noMic" />}
      <ListeningProblem />
      <Text style={text.fine}>{t('listen.disclaimer')}</Text>
    </StepBody>
  );
}

const styles = StyleSheet.create({ card: { padding: 20, gap: 14 } });
