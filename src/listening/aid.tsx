import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { TasmiReport } from '@/core/hifz/report';
import { modelNote } from '@/core/listening/model';
import type { Portion } from '@/core/quran/units';
import type { ListeningAid } from '@/src/hifz/aid';
import { IconRow } from '@/src/hifz/kit';
import { lessonLook, StepBody } from '@/src/hifz/lesson/frame';
import { useReturn } from '@/src/platform/app-state';
import { openPhoneSettings } from '@/src/platform/links';
import { microphone } from '@/src/platform/microphone';
import type { MicrophoneAccess } from '@/src/platform/microphone.types';
import { Text } from '@/src/platform/text';
import { useAyahRecite } from '@/src/player/use-ayah-recite';
import { settings } from '@/src/state/settings';
import { Button } from '@/src/ui/controls/Button';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { CheckBody, type Way } from './check/CheckBody';
import { Report } from './check/Report';
import { useCheck } from './check/use-check';
import { useLessonEar } from './lesson-ear';
import { MicrophoneNote } from './MicrophoneNote';
import { ModelCard } from './ModelCard';
import { getModel, useModel } from './model';

/** What the listener adds to the lessons. */
export const LISTENING_AID: ListeningAid = {
  useEar: useLessonEar,
  EarNote,
  SetUp,
  Check: LessonCheck,
  Report: KeptReport,
};

/** How the user has decided, read anew whenever they come back. */
function useAccess() {
  const [access, setAccess] = useState<MicrophoneAccess>('undetermined');
  const read = () => void microphone.access().then(setAccess, () => {});
  useEffect(read, []);
  useReturn(read);
  const ask = async () => {
    await microphone.ask();
    read();
  };
  return { access, ask };
}

function EarNote() {
  const { t } = useI18n();
  const { access } = useAccess();
  const present = useModel().phase === 'present';
  if (!present) return <ModelCard />;
  if (access === 'denied') return <MicrophoneNote />;
  return <Text style={[text.help, styles.centred]}>{t('hifzR2.limits')}</Text>;
}

function SetUp() {
  const i18n = useI18n();
  const { t, number, bytes } = i18n;
  const { access, ask } = useAccess();
  const model = useModel();
  const { phase, missingBytes, received, total } = model;
  const percent = number(Math.floor((received / Math.max(total, 1)) * 100));
  const microphoneButton = {
    granted: { label: t('hifzR2.setup.mic.allowed'), onPress: () => {} },
    denied: { label: t('hifzR2.setup.mic.refused'), onPress: openPhoneSettings },
    undetermined: { label: t('hifzR2.setup.mic.allow'), onPress: ask },
  }[access];
  const modelButton = {
    present: t('hifzR2.setup.model.here'),
    downloading: t('hifzR2.setup.model.getting', { percent }),
    needed: t('hifzR2.setup.model.get'),
    failed: t('hifzR2.model.retry'),
    offline: t('hifzR2.model.retry'),
    checking: t('update.checking'),
  }[phase];
  const canGet = phase === 'needed' || phase === 'failed' || phase === 'offline';
  const trouble = phase === 'failed' || phase === 'offline' ? modelNote(model, i18n)?.text : null;
  return (
    <View>
      <IconRow
        icon="mic"
        name={t('hifzR2.setup.mic')}
        detail={t('hifzR2.setup.mic.why')}
        right={<SmallButton kind={access === 'granted' ? 'quiet' : 'line'} {...microphoneButton} />}
      />
      <IconRow
        icon="ear"
        name={
          missingBytes > 0
            ? t('hifzR2.setup.model', { size: bytes(missingBytes) })
            : t('hifzR2.setup.model.name')
        }
        detail={trouble ?? t('hifzR2.setup.model.why')}
        right={
          <SmallButton
            kind={canGet ? 'line' : 'quiet'}
            label={modelButton}
            onPress={() => canGet && getModel()}
          />
        }
        last
      />
    </View>
  );
}

type LessonCheckProps = {
  portion: Portion;
  onReport: (report: TasmiReport) => void;
  onDark: (dark: boolean) => void;
  next: Way | null;
};

function LessonCheck(props: LessonCheckProps) {
  return <OnePortion key={JSON.stringify(props.portion)} {...props} />;
}

function OnePortion({ portion, onReport, onDark, next }: LessonCheckProps) {
  return <CheckBody flow={useCheck(portion, onReport)} next={next} onDark={onDark} />;
}

function KeptReport({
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
    <StepBody bar={<Button label={t('hifz.again')} onPress={onAgain} style={lessonLook.grow} />}>
      <Report report={report} recite={recite} stallSeconds={stallSeconds} onOpen={onOpen} />
    </StepBody>
  );
}

const styles = StyleSheet.create({ centred: { textAlign: 'center' } });
