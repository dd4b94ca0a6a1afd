/*
 * Fits the check into a lesson, both as a live step and as a report kept from earlier. The live
 * step passes the lesson's callbacks to the check and its flow, while the saved report needs no
 * check and brings its own recitation player.
 */
import { useEffect } from 'react';
import type { TasmiReport } from '@/core/hifz/report';
import type { Portion } from '@/core/quran/units';
import { lessonStyles, StepBody } from '@/src/hifz/lesson/frame';
import { useAyahRecite } from '@/src/player/use-ayah-recite';
import { settings } from '@/src/state/settings';
import { Button } from '@/src/ui/controls/Button';
import { useI18n } from '@/src/ui/i18n';
import type { NextAction } from './Ended';
import { HifzReportView } from './HifzReportView';
import { TasmiFlow } from './TasmiFlow';
import { useCheck } from './use-check';

type LessonCheckProps = {
  portion: Portion;
  onReport: (report: TasmiReport) => void;
  onDark: (dark: boolean) => void;
  /**
   * Receives the function that ends the running check, or null when none is running.
   */
  onRunning: (end: (() => void) | null) => void;
  next: NextAction | null;
};

/** The last step of a lesson: checks its whole portion from memory. */
export function LessonCheck(props: LessonCheckProps) {
  // Starts over with fresh state when the lesson's portion changes.
  return <PortionCheck key={JSON.stringify(props.portion)} {...props} />;
}

function PortionCheck({ portion, onReport, onDark, onRunning, next }: LessonCheckProps) {
  const flow = useCheck(portion, onReport);
  const { running, runner } = flow;
  // The cleanup hands back null, so the lesson doesn't keep a finish function of a check that has
  // been unmounted.
  useEffect(() => {
    onRunning(running ? runner.finish : null);
    return () => onRunning(null);
  }, [running, runner, onRunning]);
  return <TasmiFlow flow={flow} next={next} onDark={onDark} />;
}

export function SavedReport({
  report,
  onAgain,
  onOpen,
}: {
  report: TasmiReport;
  onAgain: () => void;
  onOpen: () => void;
}) {
  const { t } = useI18n();
  const recite = useAyahRecite();
  const stallSeconds = settings.use(({ hifz }) => hifz.stallSeconds);
  return (
    <StepBody bar={<Button label={t('hifz.again')} onPress={onAgain} style={lessonStyles.grow} />}>
      <HifzReportView report={report} recite={recite} stallSeconds={stallSeconds} onOpen={onOpen} />
    </StepBody>
  );
}
