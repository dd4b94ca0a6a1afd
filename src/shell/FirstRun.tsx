import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Settings } from '@/core/document/document';
import { log } from '@/core/document/log';
import type { ChosenPlace } from '@/core/places/chosen-place';
import type { AsrChoice } from '@/core/prayer/asr';
import {
  adhanStepNeeded,
  type FirstRunAsk,
  type FirstRunStep,
  firstRunStart,
  stepAfterPlace,
  stepBefore,
  withAsrAnswer,
} from '@/core/shell/first-run';
import { askForExactAlarmsNow } from '@/src/adhan/exact-alarms';
import { savePlace } from '@/src/places/save-place';
import { useOnAppReturn } from '@/src/platform/app-state';
import { useBack } from '@/src/platform/back';
import { exactAlarmsAllowed } from '@/src/platform/exact-alarms';
import { notices } from '@/src/platform/notices';
import { AdhanStep } from '@/src/shell/first-run/AdhanStep';
import { PlaceStep } from '@/src/shell/first-run/PlaceStep';
import { TimesStep } from '@/src/shell/first-run/TimesStep';
import { WelcomeStep } from '@/src/shell/first-run/WelcomeStep';
import { goBackOrHome } from '@/src/state/openers';
import { openPermissions, recheckNotifications } from '@/src/state/permissions';
import { settings } from '@/src/state/settings';
import { toast } from '@/src/state/toast';
import { useI18n } from '@/src/ui/i18n';
import { color } from '@/src/ui/theme';
import { useSecondTapGuard } from '@/src/ui/use-second-tap-guard';
import { useFirstRunShown } from './first-run-gate';

/** Leads a new user to their own prayer times, in at most four steps. */
export function FirstRun() {
  useFirstRunShown();
  const i18n = useI18n();
  const [ask, setAsk] = useState<FirstRunAsk | null>(null);
  const [step, setStep] = useState<FirstRunStep | null>(null);
  const [busy, setBusy] = useState(false);
  const [refused, setRefused] = useState(false);

  const refreshAsk = async () => {
    const now = await readAsk();
    setAsk(now);
    return now;
  };
  const begin = useEffectEvent((now: FirstRunAsk) => {
    setAsk(now);
    const first = firstRunStart(settings.read(), now);
    if (first) setStep(first);
    else goBackOrHome();
  });
  useEffect(() => {
    let here = true;
    readAsk().then((now) => here && begin(now));
    return () => {
      here = false;
    };
  }, []);
  useOnAppReturn(async () => {
    const now = await refreshAsk();
    // The user was in the phone's settings, and has allowed what the step asks for.
    if (!adhanStepNeeded(now)) setStep((at) => (at === 'adhan' ? 'times' : at));
  });

  const before = ask && step && stepBefore(step, ask);
  const back = () => (before ? setStep(before) : goBackOrHome());
  useBack(useIsFocused() && before !== null, back);

  const save = (change: (now: Settings) => Settings) => {
    const saved = settings.update(change);
    setRefused(!saved);
    return saved;
  };
  const placeChosen = async (place: ChosenPlace) => {
    const saved = savePlace(place);
    setRefused(!saved);
    if (saved) setStep(stepAfterPlace(await refreshAsk()));
  };

  const turnOn = async () => {
    if (ask?.notifications === 'denied') return openPermissions();
    setBusy(true);
    const allowed = await recheckNotifications({ ask: true });
    if (!allowed) toast(i18n.t('sound.notifyOff'), REFUSED_MS);
    else await askForExactAlarmsNow();
    log('first-run-adhan', allowed);
    await refreshAsk();
    setBusy(false);
    setStep('times');
  };

  const guard = useSecondTapGuard([step]);
  return (
    <View {...guard} style={styles.screen}>
      {step === 'welcome' && <WelcomeStep onBegin={() => setStep('place')} />}
      {step === 'place' && <PlaceStep refused={refused} onBack={back} onChosen={placeChosen} />}
      {step === 'adhan' && ask && (
        <AdhanStep ask={ask} busy={busy} onBack={back} onTurnOn={turnOn} onNotNow={() => setStep('times')} />
      )}
      {step === 'times' && (
        <TimesStep
          refused={refused}
          onBack={back}
          onAsr={(choice: AsrChoice) => save((now) => withAsrAnswer(now, choice))}
          onDone={goBackOrHome}
        />
      )}
    </View>
  );
}

const REFUSED_MS = 6000;

/** If the phone doesn't answer, the app may still ask. */
async function readAsk(): Promise<FirstRunAsk> {
  const { granted, canAskAgain } = await notices
    .permission()
    .catch(() => ({ granted: false, canAskAgain: true }));
  const notifications = granted ? 'granted' : canAskAgain ? 'ask' : 'denied';
  return { notifications, exact: await exactAlarmsAllowed() };
}

const styles = StyleSheet.create({ screen: { flex: 1, backgroundColor: color.night } });
