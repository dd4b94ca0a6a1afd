import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import type { TasmiReport } from '@/core/hifz/report';
import { listenerAyah } from '@/core/listening/check-view';
import { shownWords } from '@/core/listening/free-view';
import { finalHifzEar, liveHifzEar } from '@/core/listening/hifz-ear';
import type { ListenerState } from '@/core/listening/listener-state';
import { HIFZ_LADDERS } from '@/core/listening/prompt-policy';
import { heardWhileFinding, TasmiCheck } from '@/core/listening/tasmi-check';
import { ayahsOf } from '@/core/player/range';
import type { Portion } from '@/core/quran/units';
import { hapticMark } from '@/src/hifz/haptic-mark';
import { hifz } from '@/src/hifz/hifz';
import { useBack } from '@/src/platform/back';
import { interceptBrowserBack } from '@/src/platform/browser-back';
import { playHaptic } from '@/src/platform/haptics';
import { useAyahRecite } from '@/src/player/use-ayah-recite';
import { quranText } from '@/src/quran/text';
import { settings } from '@/src/state/settings';
import { createSharedState } from '@/src/state/shared-state';
import { useI18n } from '@/src/ui/i18n';
import { contributor } from '../contribution/contributor';
import { askRecordThisSession } from '../contribution/questions';
import { ContributionRecorder } from '../contribution/recorder';
import { useListenerEngine } from '../listener-engine';
import { useStartListening } from '../use-start-listening';
import { useHifzEar } from './use-hifz-ear';

/** How the check is followed: by a person who listens along, with closed eyes, or on a TV. */
type CheckMode = 'listener' | 'eyes' | 'tv';
type CheckPhase = 'ready' | 'finding' | 'listening' | 'report';

const HESITATION_SECONDS = 1;

/** The user's choice stays for the next checks. */
const checkModes = createSharedState<readonly CheckMode[]>([]);

/** Runs a check of a recitation from memory. It always ends in one report. */
export function useCheck(portion: Portion, onReport?: (report: TasmiReport) => void) {
  const engine = useListenerEngine();
  const recite = useAyahRecite();
  const { start, starting, denied } = useStartListening(engine);
  const [phase, setPhase] = useState<CheckPhase>('ready');
  const [found, setFound] = useState<Portion | null>(null);
  const [report, setReport] = useState<TasmiReport | null>(null);
  const [misses, setMisses] = useState<readonly number[]>([]);
  const [check, setCheck] = useState<TasmiCheck | null>(null);
  const [endsIn, setEndsIn] = useState<number | null>(null);
  const [peeking, setPeeking] = useState(false);
  const modes = checkModes.use();
  const onTv = modes.includes('tv');
  const tv = useHifzEar(onTv && phase === 'listening');
  /** When it started; null once it is ending. */
  const startedAt = useRef<number | null>(null);
  /** When another screen took the microphone. */
  const interruptedAt = useRef<number | null>(null);
  const range = found ?? portion;
  const i18n = useI18n();
  const recorder = useRef<ContributionRecorder | null>(null);
  /** Whether the report was saved. */
  const [isReportSaved, setReportSaved] = useState(true);
  const [saved, setSaved] = useState<string | null>(null);
  // If the user leaves in the middle, saves the recording so far.
  useEffect(() => () => void recorder.current?.finish(), []);

  const begin = (passage: Portion | null, recorder: ContributionRecorder | null = null) => {
    const { hint } = settings.read().hifz;
    return start({
      passage: passage && { surah: passage.surah, ayah: passage.from, ayahEnd: passage.to },
      policy: { ladderSeconds: HIFZ_LADDERS[hint], hesitationSeconds: HESITATION_SECONDS },
      recorder,
    });
  };

  const newCheck = (of: Portion, ...from: [last?: ListenerState, at?: number]) =>
    new TasmiCheck(
      of,
      {
        wordsOf: (ayah) => shownWords(quranText, of.surah, ayah),
        playHaptic: (mark) => {
          if (mark !== 'tick') hapticMark(mark);
          else if (settings.read().hifz.haptics) void playHaptic('tick');
        },
        reciteWords: (ayah, first, count) => {
          if (settings.read().hifz.talqin) recite.sayWords(of.surah, ayah, first, count);
        },
        endCheck: setEndsIn,
      },
      ...from,
    );

  const startCheck = async () => {
    const next = newCheck(range);
    setReport(null);
    setMisses([]);
    setEndsIn(null);
    setSaved(null);
    const wish = contributor.armed() ? await askRecordThisSession(i18n) : 'skip';
    if (wish === 'take-back') contributor.setArmed(false);
    const own = wish === 'record' ? new ContributionRecorder(range) : null;
    if ((await begin(range, own)) !== 'listening') return own?.discard();
    if (own) contributor.setArmed(false);
    recorder.current = own;
    startedAt.current = Date.now();
    setCheck(next);
    setPhase('listening');
  };

  const startFinding = async () => {
    if ((await begin(null)) !== 'listening') return;
    startedAt.current = Date.now();
    setPhase('finding');
  };

  /** Starts the check at the found place. Ayahs that were recited while it was searched count. */
  const confirmFound = () => {
    const state = engine.read();
    const { surah, ayah } = state;
    const to = ayahsOf(surah);
    const whole = { surah, from: heardWhileFinding(state.matched, state), to };
    const next = newCheck(whole, state, ayah);
    next.session.cursor(surah, ayah);
    engine.setPassage({ surah, ayah, ayahEnd: to });
    setFound(whole);
    setCheck(next);
    setPhase('listening');
  };

  const saveReport = (made: TasmiReport) => {
    const saved = hifz.record(made);
    setReportSaved(saved);
    if (!saved) return false;
    const { clean, prompted, corrected, at } = made;
    const last = { ...range, clean, prompted, corrected, at };
    settings.update((now) => ({ ...now, hifz: { ...now.hifz, last } }));
    return true;
  };

  const finish = async () => {
    if (startedAt.current === null) return;
    const seconds = ((interruptedAt.current ?? Date.now()) - startedAt.current) / 1000;
    startedAt.current = null;
    interruptedAt.current = null;
    setEndsIn(null);
    setPeeking(false);
    recite.stop();
    await engine.stop();
    const own = recorder.current;
    recorder.current = null;
    if (!check) return setPhase('ready');
    check.finish(engine.read());
    const made = check.session.report(seconds);
    if (onTv) tv.send(finalHifzEar(made));
    setReport(made);
    setCheck(null);
    setPhase('report');
    if (!saveReport(made) && own) {
      // Without room for both, deletes the recording to save the report.
      own.giveUp();
      saveReport(made);
    } else if (own) void own.finish().then(setSaved);
    onReport?.(made);
  };

  const follow = useEffectEvent(() => {
    const state = engine.read();
    if (startedAt.current === null) return;
    check?.follow(state);
    if (check && onTv) tv.send(liveHifzEar(state, check.session.report(0), quranText));
    if (!check && state.phase === 'error') return void finish();
    if (state.phase === 'stopping' || state.phase === 'stopped') interruptedAt.current ??= Date.now();
  });
  useEffect(() => engine.subscribe(() => follow()), [engine]);

  // If another screen covered this one, the check ends with its report when the user returns.
  const back = useEffectEvent(() => {
    if (interruptedAt.current !== null) void finish();
  });
  useFocusEffect(useCallback(() => back(), []));

  const running = phase === 'listening' || phase === 'finding';
  const end = useEffectEvent(() => void finish());
  useBack(running, () => void finish());
  useEffect(() => {
    if (!running) return;
    return interceptBrowserBack(() => {
      end();
      return true;
    });
  }, [running]);
  useEffect(() => {
    if (endsIn === null) return;
    const timer = setTimeout(() => end(), endsIn);
    return () => clearTimeout(timer);
  }, [endsIn]);

  return {
    engine,
    recite,
    phase,
    running,
    range,
    report,
    check,
    misses,
    starting,
    denied,
    peeking,
    modes,
    setModes: checkModes.set,
    tv,
    /** Whether the reciter has confirmed the place that the listener found. */
    placeFound: found !== null,
    startCheck,
    startFinding,
    confirmFound,
    finish,
    again: () => {
      recite.stop();
      setReport(null);
      setPhase('ready');
    },
    peek: (on: boolean) => {
      const state = engine.read();
      if (on && (!check || state.phase !== 'listening')) return;
      if (on) check?.peek(listenerAyah(state, range), state);
      setPeeking(on);
    },
    isReportSaved,
    saveReport,
    /** The id of the last check's recording, or null. */
    saved,
    isRecording: () => recorder.current !== null,
    markMiss: () => {
      const t = engine.read().elapsedSeconds;
      recorder.current?.mark(t);
      setMisses((now) => [...now, t]);
    },
  };
}

export type Check = ReturnType<typeof useCheck>;
