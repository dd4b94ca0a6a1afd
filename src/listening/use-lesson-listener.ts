import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useEffectEvent, useRef } from 'react';
import type { RepeatVerdict } from '@/core/hifz/practice';
import { shownWords } from '@/core/listening/free-view';
import { heardTokens } from '@/core/listening/heard-words';
import { HIFZ_LADDERS } from '@/core/listening/prompt-policy';
import { Repetition, stuckAt } from '@/core/listening/repetition';
import { clamp } from '@/core/numbers';
import type { Repetition as Asked, ListeningProgress } from '@/src/hifz/aid';
import { quranText } from '@/src/quran/text';
import { settings } from '@/src/state/settings';
import { useListenerEngine } from './listener-engine';
import { useListenerModel } from './model';
import { useStartListening } from './use-start-listening';

/** Listens to the repetitions of a lesson, if the listening model is on the phone. */
export function useLessonListener(
  asked: Asked | null,
  peeking: boolean,
  notify: (verdict: RepeatVerdict) => void,
): ListeningProgress {
  const engine = useListenerEngine();
  const { start, denied } = useStartListening(engine);
  const ready = useListenerModel().phase === 'present' && !denied;
  const repetition = useRef<Repetition | null>(null);
  const take = ready ? (asked?.take ?? 0) : 0;

  const begin = useEffectEvent(async () => {
    if (!asked) return;
    const { surah, stop } = asked;
    const own = new Repetition(stop, (ayah) => shownWords(quranText, surah, ayah));
    const began = await start({
      passage: { surah, ayah: stop.from, ayahEnd: stop.to },
      policy: { ladderSeconds: HIFZ_LADDERS[settings.read().hifz.hint], hesitationSeconds: 0 },
    });
    if (began === 'listening') repetition.current = own;
  });
  // Begins the repetition again when the user returns from another screen.
  useFocusEffect(
    useCallback(() => {
      if (take === 0) return;
      void begin();
      return () => {
        repetition.current = null;
        void engine.stop();
      };
    }, [take, engine]),
  );

  const follow = useEffectEvent(() => {
    const verdict = repetition.current?.follow(engine.read());
    if (!verdict) return;
    repetition.current = null;
    void engine.stop();
    notify(verdict);
  });
  useEffect(() => engine.subscribe(() => follow()), [engine]);
  useEffect(() => {
    if (peeking) repetition.current?.peek();
  }, [peeking]);

  const state = engine.use();
  const listening = state.phase === 'listening';
  const loading = state.phase === 'loading';
  if (!asked || !listening) return { listening: false, loading, ayah: 0, words: 0, prompt: null };
  const { surah, stop } = asked;
  const ayah = state.surah === surah ? clamp(state.ayah, stop.from, stop.to) : stop.from;
  const words = (at: number) => shownWords(quranText, surah, at);
  const here = state.surah === surah && state.ayah === ayah;
  return {
    listening,
    loading,
    ayah,
    words: here ? heardTokens(state.ayahWords, words(ayah), state.wordIndex) : 0,
    prompt: stuckAt(state, stop, words),
  };
}
