/*
 * Shows the finished report together with the ways on from it: check again, drill some ayahs, open
 * the reader, share, or go to the next step. The flow gives the runner, the portion and the one
 * recitation player that the report's buttons use. If the report isn't saved, an alert with a
 * button to save it comes before the report.
 */
import { router } from 'expo-router';
import { StyleSheet } from 'react-native';
import type { TasmiReport } from '@/core/hifz/report';
import { portionParams } from '@/core/hifz/route';
import { HIFZ_LADDERS } from '@/core/listening/prompt-policy';
import { summaryText } from '@/core/listening/report-view';
import { surahName } from '@/core/player/texts';
import { lessonStyles, StepBody } from '@/src/hifz/lesson/frame';
import { share } from '@/src/platform/share';
import { openReader } from '@/src/state/openers';
import { settings } from '@/src/state/settings';
import { Button } from '@/src/ui/controls/Button';
import { TextLink } from '@/src/ui/controls/TextLink';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { LiveText } from '@/src/ui/LiveRegion';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { SavedRecording } from '../contribution/SavedRecording';
import { ListeningProblem } from '../ListeningProblem';
import { HifzReportView } from './HifzReportView';
import type { Check } from './use-check';

export type NextAction = { label: string; onPress: () => void };

/**
 * With both next and onDone, next gets the wide button in the bar and onDone becomes a text link
 * under the report.
 */
type Props = { flow: Check; report: TasmiReport; next?: NextAction | null; onDone?: () => void };

/** The report of a check, with buttons to go on. */
export function Ended({ flow, report, next, onDone }: Props) {
  const i18n = useI18n();
  const { t } = i18n;
  const { runner, range, recite, misses } = flow;
  const recording = flow.recording.useSaved();
  // Follows the hint setting as it is now. Its third entry is passed to the report as
  // stallSeconds.
  const ladder = HIFZ_LADDERS[settings.use(({ hifz }) => hifz.hint)];
  // Opens the learning route for the given ayahs only: [3, 7] travels as the list "3,7" beside the
  // portion's own parameters. The sound is stopped first, because push keeps this screen in the
  // stack and unmounting wouldn't end it.
  const drill = (ayahs: readonly number[]) => {
    recite.stop();
    // biome-ignore lint/suspicious/noThenProperty: a route parameter, not a promise
    const params = { ...portionParams(range), list: ayahs.join(','), then: '1' };
    router.push({ pathname: '/hifz/learn', params });
  };
  // A null next falls through to onDone just like a missing one. With neither, the bar has only
  // the button to check again.
  const on = next ?? (onDone && { label: t('hifz.done'), onPress: onDone });
  return (
    <StepBody
      bar={
        <>
          <Button outlined label={t('hifz.again')} onPress={runner.again} style={lessonStyles.grow} />
          {on && <Button {...on} style={next ? lessonStyles.wide : lessonStyles.grow} testID="check.next" />}
        </>
      }
    >
      <ListeningProblem />
      {!flow.isReportSaved && (
        <Glass strip style={styles.card}>
          <LiveText alert style={[text.body, { color: color.error }]}>
            {t('hifz.report.notKept')}
          </LiveText>
          <Button outlined label={t('hifz.report.keep')} onPress={() => runner.saveReport(report)} />
        </Glass>
      )}
      {recording && <SavedRecording id={recording} />}
      <HifzReportView
        report={report}
        recite={recite}
        stallSeconds={ladder[2]}
        onOpen={() => openReader({ n: String(range.surah), ayah: String(range.from), from: 'hifz' })}
        onShare={() => void share.text(summaryText(report, i18n, misses), surahName(range.surah))}
        onDrill={drill}
      />
      {next && onDone && <TextLink label={t('hifz.today.doneForToday')} onPress={onDone} />}
    </StepBody>
  );
}

const styles = StyleSheet.create({ card: { padding: 20, gap: 14 } });
