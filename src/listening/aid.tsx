import { Suspense, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { modelNote } from '@/core/listening/model';
import type { ListeningAid } from '@/src/hifz/aid';
import { IconRow } from '@/src/hifz/parts';
import { useOnAppReturn } from '@/src/platform/app-state';
import { lazyComponent } from '@/src/platform/lazy-component';
import { microphone } from '@/src/platform/microphone';
import type { MicrophoneAccess } from '@/src/platform/microphone.types';
import { Text } from '@/src/platform/text';
import { openPermissions } from '@/src/state/permissions';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { ListeningProblem } from './ListeningProblem';
import { useListeningFailure } from './listener-engine';
import { MicrophoneNote } from './MicrophoneNote';
import { ModelCard } from './ModelCard';
import { getModel, useListenerModel } from './model';
import { useLessonListener } from './use-lesson-listener';

const LessonCheck = lazyComponent(async () => (await import('./check/lesson')).LessonCheck);
const KeptReport = lazyComponent(async () => (await import('./check/lesson')).SavedReport);

/** The parts of a lesson that listen to the reciter. */
export const LISTENING_AID: ListeningAid = {
  useListener: useLessonListener,
  ListeningNote,
  SetUp,
  Check: (props) => (
    <Suspense>
      <LessonCheck {...props} />
    </Suspense>
  ),
  Report: (props) => (
    <Suspense>
      <KeptReport {...props} />
    </Suspense>
  ),
};

/** The microphone permission, read again whenever the user returns to the app. */
function useAccess() {
  const [access, setAccess] = useState<MicrophoneAccess>('undetermined');
  const read = () => void microphone.access().then(setAccess, () => {});
  useEffect(read, []);
  useOnAppReturn(read);
  const ask = async () => {
    await microphone.ask();
    read();
  };
  return { access, ask };
}

function ListeningNote() {
  const { t } = useI18n();
  const { access } = useAccess();
  const failure = useListeningFailure();
  const present = useListenerModel().phase === 'present';
  if (access === 'denied') return <MicrophoneNote say="hifzLesson.note.noMic" />;
  if (present && failure) return <ListeningProblem />;
  return (
    <>
      <Text style={[text.help, styles.centred]}>
        {t(present ? 'hifzLesson.note.listener' : 'hifzLesson.note.noModel')}
      </Text>
      <ModelCard />
    </>
  );
}

function SetUp() {
  const i18n = useI18n();
  const { t, number, bytes } = i18n;
  const { access, ask } = useAccess();
  const model = useListenerModel();
  const { phase, missingBytes, received, total } = model;
  const percent = number(Math.floor((received / Math.max(total, 1)) * 100));
  const microphoneButton = {
    granted: { label: t('hifzR2.setup.mic.allowed'), onPress: () => {} },
    denied: { label: t('hifzR2.setup.mic.refused'), onPress: openPermissions },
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
  const trouble =
    phase === 'failed' || phase === 'offline' || model.waitingWifi ? modelNote(model, i18n)?.text : null;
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

const styles = StyleSheet.create({ centred: { textAlign: 'center' } });
