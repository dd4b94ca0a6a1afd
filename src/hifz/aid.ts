import { type ComponentType, createContext, useContext } from 'react';
import type { Stop } from '@/core/hifz/course';
import type { RepeatVerdict } from '@/core/hifz/practice';
import type { TasmiReport } from '@/core/hifz/report';
import type { Portion } from '@/core/quran/units';
import { settings } from '@/src/state/settings';

// What a listener adds to the lessons. None of them needs it: without one the reciter marks himself.

/** One recitation of a stop from memory; each has a `take` of its own. */
export type Repetition = { surah: number; stop: Stop; take: number };

export type ListeningProgress = {
  /** Whether the recitation is being followed now. */
  listening: boolean;
  /** The listener is still getting ready. */
  loading: boolean;
  /** How far it has come: words of an ayah, counted with its signs. */
  ayah: number;
  words: number;
  /** Where the reciter is stuck: words to show, of that ayah or of the next one. */
  prompt: { ayah: number; from: number; to: number; seconds: number } | null;
};

export type ListeningAid = {
  /**
   * Follows a recitation for as long as it is given one, and says once how it went. Whoever peeks at the text has
   * stalled.
   */
  useListener(
    repetition: Repetition | null,
    peeking: boolean,
    notify: (verdict: RepeatVerdict) => void,
  ): ListeningProgress;
  /** Under what is recited: why it isn't heard, and what can be done about it. */
  ListeningNote?: ComponentType;
  /** Microphone and model, for the set-up. */
  SetUp?: ComponentType;
  /** Hears a portion from beginning to end, and reports on it. */
  Check?: ComponentType<{
    portion: Portion;
    onReport: (report: TasmiReport) => void;
    /** The check darkens the screen for closed eyes. */
    onDark: (dark: boolean) => void;
    /** While it runs, what ends it with its report; null afterwards. */
    onRunning: (end: (() => void) | null) => void;
    /** The way on from the report. */
    next: { label: string; onPress: () => void } | null;
  }>;
  /** A report that was kept. */
  Report?: ComponentType<{ report: TasmiReport; onAgain: () => void; onOpen: () => void }>;
};

const NOT_LISTENING: ListeningProgress = {
  listening: false,
  loading: false,
  ayah: 0,
  words: 0,
  prompt: null,
};

/** It never changes while the app runs. */
export const ListeningAidContext = createContext<ListeningAid>({ useListener: () => NOT_LISTENING });

/** The listener that hears a recitation, if any. For a child it stays off: the parent marks it. */
export function useListeningCheck(): ListeningAid['Check'] {
  const { Check } = useContext(ListeningAidContext);
  const isChild = settings.use(({ hifz }) => hifz.who === 'child');
  return isChild ? undefined : Check;
}
