import type { RepeatMode } from '@/core/document/terms';
import type { Portion } from '@/core/quran/units';
import type { PlayerSleep } from './sleep';

export type PlayerStatus = 'idle' | 'loading' | 'playing' | 'paused' | 'ended' | 'error' | 'unavailable';

/** Why a surah can't play yet. */
export type WaitReason = 'coming' | 'offline' | 'full' | 'failed';

/** Parts to play one after the other, from `index` on. */
export type Queue = { items: readonly Portion[]; index: number; label: string; id: string | null };

/** A surah from an ayah on, or a playlist from an ayah of its current part on. */
export type PlayRequest = {
  surah: number;
  ayah: number;
  stopAfter?: number;
  queue?: Queue;
  /** Continues what has just played, so the refuge from Satan isn't sought again. */
  goesOn?: boolean;
};

/** The surah that comes next, and waits for its file. `from` is the one that has ended. */
export type NextWait = PlayRequest & { from: number; why: WaitReason; since: number };

/** A request that waits for its file. */
export type PendingPlay = PlayRequest & { why: WaitReason };

export type QueueInfo = {
  id: string | null;
  label: string;
  index: number;
  count: number;
  /** The surahs of the parts before and after the current one. */
  previousSurah?: number;
  nextSurah?: number;
};

/** A message that a screen shows once. Each is a new record, so that the same message can come again. */
export type PlayerNotice = {
  kind:
    | 'queue-skipped'
    | 'queue-ended'
    | 'next-missing'
    | 'sleep-stopped'
    | 'sleep-paused'
    | 'repeat-finished';
  /** The parts that the notice names: they have no file. */
  items: readonly Portion[];
};

export type PlayerState = {
  status: PlayerStatus;
  /** 0 until a surah is opened. */
  surah: number;
  /** 0 before the first ayah. */
  ayah: number;
  /** The word that is heard, counted from 1 with the signs of the text; 0 if none. */
  word: number;
  positionMs: number;
  /** 0 until the file is ready. */
  durationMs: number;
  /** How often the repeated passage has begun again. */
  reps: number;
  /** A silence in which the user recites back. The status stays "playing". */
  gap: boolean;
  /** What is being said before the surah. */
  prelude: 'istiadhah' | 'basmala' | null;
  voice: 'recitation' | 'translation';
  /** Paused for a prostration. */
  sajdah: boolean;
  sleep: PlayerSleep | null;
  queue: QueueInfo | null;
  notice: PlayerNotice | null;
  /** Why the status is "error". */
  reason?: string;
};

export const IDLE_PLAYER_STATE: PlayerState = {
  status: 'idle',
  surah: 0,
  ayah: 0,
  word: 0,
  positionMs: 0,
  durationMs: 0,
  reps: 0,
  gap: false,
  prelude: null,
  voice: 'recitation',
  sajdah: false,
  sleep: null,
  queue: null,
  notice: null,
};

export const isActive = ({ status }: Pick<PlayerState, 'status'>) =>
  status === 'loading' || status === 'playing' || status === 'paused';

export type PlayerOptions = {
  /** Plays the next surah after one ends. */
  continueNext: boolean;
  rate: number;
  repeat: RepeatMode;
  /** How often a passage plays in all; 0 until stopped. */
  repeatCount: number;
  /** What "range" repeats. */
  range: Portion | null;
  /** Silence after each ayah. Negative: as long as the ayah. */
  pauseAfterMs: number;
  /** Silence before a passage repeats. Negative: as long as the passage. 0: as after any ayah. */
  passageGapMs: number;
  pauseAtSajdah: boolean;
};

export const DEFAULT_PLAYER_OPTIONS: PlayerOptions = {
  continueNext: true,
  rate: 1,
  repeat: 'off',
  repeatCount: 3,
  range: null,
  pauseAfterMs: 0,
  passageGapMs: 0,
  pauseAtSajdah: false,
};

export const PASSAGE_GAP_OPTIONS = [0, 3000, 5000, -1] as const;

/** The repeat that the user chose in the player. It turns itself off when it is done. */
export type RepeatSetting = {
  what: RepeatMode;
  /** How often it plays in all; 0 until stopped. */
  count: number;
  range: Portion | null;
  /** Silence in between, in milliseconds. Negative: as long as the passage. */
  gapMs: number;
};
