// @vitest-environment jsdom
import { act, cleanup, renderHook } from '@testing-library/react';
import { type EffectCallback, useEffect } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { lessonCourse } from '@/core/hifz/course';
import type { RepeatVerdict } from '@/core/hifz/practice';
import { ListeningAidContext, type Repetition } from '../aid';
import { usePractice } from './use-practice';

/** Whether no other screen covers the lesson. */
let shown = true;
const hidden = () => {};
vi.mock('expo-router', () => ({
  useFocusEffect: (effect: EffectCallback) => {
    const now = shown ? effect : hidden;
    useEffect(() => now(), [now]);
  },
}));

afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

let given: Repetition | null = null;
let notify: (verdict: RepeatVerdict) => void = () => {};

function useEar(now: Repetition | null, _: boolean, told: typeof notify) {
  given = now;
  notify = told;
  return { listening: now !== null, loading: false, ayah: 1, words: 0, prompt: null };
}

test('each recitation is listened to by itself, and its result is counted', () => {
  vi.useFakeTimers();
  const course = lessonCourse({ surah: 112, from: 1, to: 2 }, () => [], { repeats: 3, breathGroups: true });
  const { result, rerender } = renderHook(
    () => usePractice({ surah: 112, course, start: 0, onDone: () => {} }),
    {
      wrapper: ({ children }) => (
        <ListeningAidContext value={{ useListener: useEar }}>{children}</ListeningAidContext>
      ),
    },
  );
  expect(given).toBeNull(); // the reciter shows it first
  act(() => result.current.practice.recite());
  expect(given).toMatchObject({ surah: 112, stop: { kind: 'ayah', from: 1, to: 1 }, take: 1 });
  act(() => notify('clean'));
  expect(result.current.clean).toBe(1);
  expect(given).toMatchObject({ take: 2 });
  act(() => notify('slip'));
  expect(given).toBeNull();
  expect(result.current).toMatchObject({ clean: 1, flash: 'slip' });
  const show = (now: boolean) => {
    shown = now;
    rerender();
  };
  show(false);
  act(() => void vi.advanceTimersByTime(2000));
  expect(result.current).toMatchObject({ mode: 'recite', recital: { status: 'idle' } }); // the adhan may sound there
  show(true);
  expect(result.current).toMatchObject({ clean: 1, mode: 'listen', recital: { status: 'fetching' } });
});
