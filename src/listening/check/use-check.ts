import { useFocusEffect, useIsFocused } from 'expo-router';
import { useCallback, useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react';
import type { TasmiReport } from '@/core/hifz/report';
import { CheckRunner } from '@/core/listening/check-runner';
import { HIFZ_LADDERS } from '@/core/listening/prompt-policy';
import type { Portion } from '@/core/quran/units';
import { hapticMark } from '@/src/hifz/haptic-mark';
import { hifz } from '@/src/hifz/hifz';
import { onForeground } from '@/src/platform/app-state';
import { useBack } from '@/src/platform/back';
import { backgroundTimers } from '@/src/platform/background-timers';
import { interceptBrowserBack } from '@/src/platform/browser-back';
import { onAdhanCall } from '@/src/player/adhan-call';
import { useAyahRecite } from '@/src/player/use-ayah-recite';
import { quranText } from '@/src/quran/text';
import { settings } from '@/src/state/settings';
import { createSharedState } from '@/src/state/shared-state';
import { checkRecording } from '../contribution/check-recording';
import { useListenerEngine } from '../listener-engine';
import { useStartListening } from '../use-start-listening';
import { useHifzEar } from './use-hifz-ear';

/** How the check is followed: by a person who listens along, with closed eyes, or on a TV. */
type CheckMode = 'listener' | 'eyes' | 'tv';

const HESITATION_SECONDS = 1;

/** The user's choice stays for the next checks. */
const checkModes = createSharedState<readonly CheckMode[]>([]);

/** Connects a screen to its `CheckRunner`, which decides what happens in a check. */
export function useCheck(portion: Portion, onReport?: (report: TasmiReport) => void) {
  const engine = useListenerEngine();
  const recite = useAyahRecite();
  const { start, starting, denied } = useStartListening(engine);
  const [recording] = useState(checkRecording);
  const tellReport = useEffectEvent((report: TasmiReport) => onReport?.(report));
  const [runner] = useState(
    () =>
      new CheckRunner(portion, {
        listener: {
          ...engine,
          start: (passage, recorder) => start({ passage, recorder, policy: chosenPolicy() }),
        },
        recording,
        recite: {
          ...recite,
          sayWords: (...words) => settings.read().hifz.talqin && recite.sayWords(...words),
        },
        playHaptic: hapticMark,
        text: quranText,
        saveReport,
        onReport: (report) => tellReport(report),
        timers: backgroundTimers,
        now: Date.now,
      }),
  );
  const state = useSyncExternalStore(runner.subscribe, runner.read);
  useEffect(() => runner.attach(), [runner]);
  useFocusEffect(useCallback(() => runner.onReturn(), [runner]));
  useEffect(() => onForeground((shown) => shown || runner.saveSoFar()), [runner]);

  const running = state.phase === 'listening' || state.phase === 'finding';
  const holdsBack = useIsFocused() && running; // on a screen that covers this one, Back closes that screen
  useBack(holdsBack, () => void runner.finish());
  useEffect(() => {
    if (!holdsBack) return;
    return interceptBrowserBack(() => {
      void runner.finish();
      return true;
    });
  }, [holdsBack, runner]);

  // The reciter falls silent for the adhan, and the app would say the next words over it.
  useEffect(() => onAdhanCall(() => runner.read().phase === 'listening' && engine.pause()), [engine, runner]);

  const modes = checkModes.use();
  const tv = useHifzEar(modes.includes('tv'), engine, runner, state);
  return {
    ...state,
    runner,
    running,
    engine,
    recite,
    recording,
    starting,
    denied,
    modes,
    setModes: checkModes.set,
    tv,
  };
}

export type Check = ReturnType<typeof useCheck>;

const chosenPolicy = () => ({
  ladderSeconds: HIFZ_LADDERS[settings.read().hifz.hint],
  hesitationSeconds: HESITATION_SECONDS,
});

/** Saves a report in the lessons, and its portion as the last one. */
function saveReport(report: TasmiReport): boolean {
  if (!hifz.record(report)) return false;
  const { range, clean, prompted, corrected, at } = report;
  const last = { ...range, clean, prompted, corrected, at };
  settings.update((now) => ({ ...now, hifz: { ...now.hifz, last } }));
  return true;
}
