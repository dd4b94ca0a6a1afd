/** What the recitation player is doing. */
export type PlayerStatus = 'idle' | 'loading' | 'playing' | 'paused' | 'ended' | 'error' | 'unavailable';

/** Why a recitation is not there yet. */
export type WaitReason = 'coming' | 'offline' | 'full' | 'failed';

/** The next surah of a continuous recitation, awaited. */
export type NextWait = { from: number; surah: number; why: WaitReason; since: number };

/** A play that was asked for and waits for its file. */
export type PendingPlay = { surah: number; ayah: number; why: WaitReason; stopAfter?: boolean };

export type PlayerState = {
  status: PlayerStatus;
  /** 0 when nothing is loaded. */
  surah: number;
  /** 0 before the first ayah. */
  ayah: number;
  queue: { id: string; label: string; index: number; count: number } | null;
};

export const SILENT: PlayerState = { status: 'idle', surah: 0, ayah: 0, queue: null };
