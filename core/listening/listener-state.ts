import type { AyahPlace, WordPlace } from '@/recognition/quran/places';
import type { RecitationPrompt } from './prompt-policy';

/** What the listener has heard, and where in the Quran the reciter is. */
export type ListenerState = {
  phase: 'idle' | 'loading' | 'listening' | 'paused' | 'stopping' | 'stopped' | 'error';
  /** What failed, in the phase "error"; the log has details. "gone": the microphone stopped giving sound. */
  error?: 'load' | 'microphone' | 'gone' | 'feed';
  /** What the recogniser last reported about the place. */
  engine: 'searching' | 'located' | 'relocated' | 'lost' | 'twin' | 'idle(silent)' | 'idle(lost)';
  /** 0 until a place is found. Words count from 0, as the recogniser splits the ayah. */
  surah: number;
  ayah: number;
  wordIndex: number;
  totalWords: number;
  ayahWords: readonly string[];
  prompt: RecitationPrompt | null;
  quietFor: number;
  stalled: boolean;
  ladderStep: number;
  /** The last ayahs that were recited, the oldest first. */
  matched: readonly (AyahPlace & { confidence: number })[];
  /** All recited ayahs. One may still turn out to be another that sounds alike. */
  recited: readonly AyahPlace[];
  /** The last slide into a passage that begins alike. */
  twin: { t: number; from: WordPlace; to: WordPlace } | null;
  /** Time spent listening, without pauses. */
  elapsedSeconds: number;
  /** All sounds that were heard. */
  transcript: string;
  /** The sounds of each word of the expected passage's last ayah. */
  lastSounds: readonly string[];
  /** The sounds of the ayahs around it, which may be mistaken for it. */
  besideSounds: readonly string[];

  // How well the phone keeps up.
  audioSeconds: number;
  lockSeconds: number | null;
  chunks: number;
  feedMsAvg: number;
  feedMsMax: number;
  rtf: number;
  backlogSeconds: number;
  lost: number;
  relocated: number;
  twinWatches: number;
  twinJumps: number;
  loadMs: number;
  /** Null if the model runs in the app. */
  modelMs: number | null;
};

export const INITIAL_LISTENER_STATE: ListenerState = {
  phase: 'idle',
  engine: 'searching',
  surah: 0,
  ayah: 0,
  wordIndex: 0,
  totalWords: 0,
  ayahWords: [],
  prompt: null,
  quietFor: 0,
  stalled: false,
  ladderStep: 0,
  matched: [],
  recited: [],
  twin: null,
  elapsedSeconds: 0,
  transcript: '',
  lastSounds: [],
  besideSounds: [],
  audioSeconds: 0,
  lockSeconds: null,
  chunks: 0,
  feedMsAvg: 0,
  feedMsMax: 0,
  rtf: 0,
  backlogSeconds: 0,
  lost: 0,
  relocated: 0,
  twinWatches: 0,
  twinJumps: 0,
  loadMs: 0,
  modelMs: null,
};
