import type { RepeatMode } from '@/core/document/terms';
import type { PlayerSleep } from '@/core/player/sleep';
import type { Portion } from '@/core/quran/units';

/** What the recitation player is doing. */
export type PlayerStatus = 'idle' | 'loading' | 'playing' | 'paused' | 'ended' | 'error' | 'unavailable';

/** Why a recitation is not there yet. */
export type WaitReason = 'coming' | 'offline' | 'full' | 'failed';

/** Parts to play one after the other, from `index` on. */
export type Queue = { items: readonly Portion[]; index: number; label: string; id: string | null };

/** What to hear: a surah from an ayah on, or a playlist from an ayah of its present part on. */
export type PlayRequest = {
  surah: number;
  ayah: number;
  stopAfter?: number;
  queue?: Queue;
  /** It follows what was heard just before: the refuge from Satan was sought already. */
  goesOn?: boolean;
};

/** What is to follow what has ended, awaited. */
export type NextWait = PlayRequest & { from: number; why: WaitReason; since: number };

/** A play that was asked for and waits for its file. */
export type PendingPlay = PlayRequest & { why: WaitReason };

export type QueueInfo = {
  id: string | null;
  label: string;
  index: number;
  count: number;
  /** The surahs of the parts beside the present one. */
  previousSurah?: number;
  nextSurah?: number;
};

/** Something that a screen says once: each is a record of its own. */
export type PlayerNotice = {
  kind:
    | 'queue-skipped'
    | 'queue-ended'
    | 'next-missing'
    | 'sleep-stopped'
    | 'sleep-paused'
    | 'repeat-finished';
  /** The parts without sound that it is about. */
  items: readonly Portion[];
};

export type PlayerState = {
  status: PlayerStatus;
  /** 0 when nothing was ever opened. */
  surah: number;
  /** The ayah that shows as current; 0 before the first. */
  ayah: number;
  /** The word being said, from 1, signs counted; 0 when there is none. */
  word: number;
  positionMs: number;
  /** 0 until the file has told it. */
  durationMs: number;
  /** How often the repeated passage has begun again. */
  reps: number;
  /** A silence, in which the listener recites back; the status stays "playing". */
  gap: boolean;
  /** What is said before a surah. */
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
  /** Goes on with the next surah. */
  continueNext: boolean;
  rate: number;
  repeat: RepeatMode;
  /** Plays of a passage in all; 0 until stopped. */
  repeatCount: number;
  /** What "range" repeats. */
  range: Portion | null;
  /** Quiet after each ayah; below zero as long as the ayah was. */
  pauseAfterMs: number;
  /** Quiet before a passage begins again; below zero as long as it was, 0 as after any ayah. */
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

/** How a passage repeats, as chosen in the player. It turns itself off once it is done. */
export type RepeatSetting = {
  what: RepeatMode;
  /** Plays in all; 0 until stopped. */
  count: number;
  range: Portion | null;
  /** Quiet in between: milliseconds, or below zero as long as the passage. */
  gapMs: number;
};
