import { useEffect, useEffectEvent, useRef } from 'react';
import type { RepeatVerdict } from '@/core/hifz/practice';
import { wordsOf } from '@/core/listening/free-view';
import { heardTokens, wordAhead } from '@/core/listening/heard-words';
import { HIFZ_LADDERS } from '@/core/listening/prompt-policy';
import { Repetition } from '@/core/listening/repetition';
import { clamp } from '@/core/numbers';
import type { Repetition as Asked, Heard } from '@/src/hifz/aid';
import { quranText } from '@/src/quran/text';
import { settings } from '@/src/state/settings';
import { useListenerEngine } from './ear';
import { useListenerModel } from './model';

const SHOWN = { hint: 1, stall: 2, reveal: Number.POSITIVE_INFINITY };

/** Listens to the repetitions of a lesson, where the phone can. */
export function useLessonEar(
  asked: Asked | null,
  peeking: boolean,
  notify: (verdict: RepeatVerdict) => void,
): Heard {
  const ear = useListenerEngine();
  const ready = useListenerModel().phase === 'present';
  const repetition = useRef<Repetition | null>(null);
  const take = ready ? (asked?.take ?? 0) : 0;

  const begin = useEffectEvent(async () => {
    if (!asked) return;
    const { surah, stop } = asked;
    const own = new Repetition(stop, (ayah) => wordsOf(quranText, surah, ayah));
    const began = await ear.start({
      passage: { surah, ayah: stop.from, ayahEnd: stop.to },
      policy: { ladderSeconds: HIFZ_LADDERS[settings.read().hifz.hint], hesitationSeconds: 0 },
    });
    if (began === 'listening') repetition.current = own;
  });
  useEffect(() => {
    if (take === 0) return;
    void begin();
    return () => {
      repetition.current = null;
      void ear.stop();
    };
  }, [take, ear]);

  const follow = useEffectEvent(async () => {
    const verdict = repetition.current?.follow(ear.read());
    if (!verdict) return;
    repetition.current = null;
    await ear.stop();
    notify(verdict);
  });
  useEffect(() => ear.subscribe(() => void follow()), [ear]);
  useEffect(() => {
    if (peeking) repetition.current?.peek();
  }, [peeking]);

  const state = ear.use();
  const listening = state.phase === 'listening';
  const loading = state.phase === 'loading';
  if (!asked || !listening) return { listening: false, loading, ayah: 0, words: 0, prompt: null };
  const { surah, stop } = asked;
  const ayah = state.surah === surah ? clamp(state.ayah, stop.from, stop.to) : stop.from;
  const words = (at: number) => wordsOf(quranText, surah, at);
  const here = state.surah === surah && state.ayah === ayah;
  const { ayahWords, wordIndex, prompt, stalled, quietFor } = state;
  const helps = prompt?.kind === 'hint' || prompt?.kind === 'stall' || prompt?.kind === 'reveal';
  const ahead = wordAhead({ ayah, word: prompt?.word ?? 0 }, ayahWords, stop.to, words);
  return {
    listening,
    loading,
    ayah,
    words: here ? heardTokens(ayahWords, words(ayah), wordIndex) : 0,
    prompt:
      helps && stalled
        ? {
            ayah: ahead.ayah,
            from: ahead.word,
            to: ahead.word + SHOWN[prompt.kind as keyof typeof SHOWN],
            seconds: Math.round(quietFor),
          }
        : null,
  };
}
