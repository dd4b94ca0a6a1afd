import { type ComponentType, createContext, useContext } from 'react';
import type { Stop } from '@/core/hifz/course';
import type { RepeatVerdict } from '@/core/hifz/practice';
import type { TasmiReport } from '@/core/hifz/report';
import type { Portion } from '@/core/quran/units';
import { settings } from '@/src/state/settings';

// What the app's listening adds to the lessons. It is optional: without it the user marks their own recitation.

/** One recitation of a stop from memory. `take` tells its repetitions apart. */
export type Repetition = { surah: number; stop: Stop; take: number };

export type ListeningProgress = {
  /** Whether the recitation is being followed now. */
  listening: boolean;
  /** The recognition is still being loaded. */
  loading: boolean;
  /** How far the user has recited: the ayah, and how many of its words. Pause signs count as words. */
  ayah: number;
  words: number;
  /** Words to show because the user is stuck, of that ayah or of the next one. */
  prompt: { ayah: number; from: number; to: number; seconds: number } | null;
};

export type ListeningAid = {
  /**
   * Listens while `repetition` isn't null, and calls `notify` once with the result. Looking at the text counts as a
   * stall.
   */
  useListener(
    repetition: Repetition | null,
    peeking: boolean,
    notify: (verdict: RepeatVerdict) => void,
  ): ListeningProgress;
  /** Shown under the recitation if the app can't hear it: why, and what to do about it. */
  ListeningNote?: ComponentType;
  /** Sets up the microphone and the recognition model. */
  SetUp?: ComponentType;
  /** Checks the recitation of a portion from beginning to end. */
  Check?: ComponentType<{
    portion: Portion;
    onReport: (report: TasmiReport) => void;
    /** Called when the check darkens the screen, for users who recite with closed eyes. */
    onDark: (dark: boolean) => void;
    /** Called with a function that ends the running check and shows its report, and with null afterwards. */
    onRunning: (end: (() => void) | null) => void;
    /** The button under the report. */
    next: { label: string; onPress: () => void } | null;
  }>;
  /** Shows a saved report. */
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

/** The component that checks a recitation, if there is one. Off for a child, whose parent marks it. */
export function useListeningCheck(): ListeningAid['Check'] {
  const { Check } = useContext(ListeningAidContext);
  const isChild = settings.use(({ hifz }) => hifz.who === 'child');
  return isChild ? undefined : Check;
}
