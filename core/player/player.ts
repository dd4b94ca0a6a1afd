import { log } from '@/core/document/log';
import { clamp } from '@/core/numbers';
import type { Portion } from '@/core/quran/units';
import { afterAyah, quietMs } from './after-ayah';
import type { OpeningMode } from './openings';
import { PlayQueue } from './play-queue';
import type { SleepChoice, SleepTimer } from './sleep';
import {
  DEFAULT_PLAYER_OPTIONS,
  IDLE_PLAYER_STATE,
  isActive,
  type PlayerNotice,
  type PlayerOptions,
  type PlayerState,
  type PlayRequest,
  type Queue,
} from './state';
import { type PlayerPack, SurahPlayer, type SurahPlayerPorts } from './surah-player';
import { SingleTimer } from './timers';
import type { TimedPack } from './translation-player';

/** What has happened, told with the state that it led to. */
export type PlayerEvent =
  /** Another surah is open. */
  | { kind: 'surah-changed' }
  /** Another ayah is recited, or the same one again after a pause. */
  | { kind: 'ayah-recited' }
  | { kind: 'repeat-finished' }
  /** Ended, because what comes next has no file. */
  | { kind: 'next-missing'; part: Portion }
  /** The surah's file can't be played. */
  | { kind: 'failed'; wasPaused: boolean };

export type PlayerListener = (state: PlayerState, event: PlayerEvent | null) => void;

/** Where to go on after a silence: an ayah, or the next surah. */
type Target = number | 'next';

/** How far the published position may fall behind while nothing else changes. */
const DRIFT_MS = 1000;

const sleepPaused = (): Partial<PlayerState> => ({ notice: { kind: 'sleep-paused', items: [] } });

/**
 * Plays the Quran in one voice. Decides at the end of each ayah and surah what comes next: a pause, a repeat, a
 * silence, the next part of a playlist or the next surah. SurahPlayer makes the sound.
 */
export class QuranPlayer {
  state: PlayerState = IDLE_PLAYER_STATE;
  options: PlayerOptions = DEFAULT_PLAYER_OPTIONS;

  private readonly sound: SurahPlayer;
  private queue: PlayQueue | null = null;
  /** The ayah after which to pause, or 0. */
  private stopAfter = 0;
  /** Set while paused between two ayahs, or after the last one of a surah. */
  private pausedAfter: 'ayah' | 'surah' | null = null;
  private readonly gapTimer: SingleTimer;
  /** Where to go on when the present silence ends. A pause keeps it. */
  private afterGap: Target | null = null;

  constructor(
    private readonly ports: SurahPlayerPorts & { sleep: SleepTimer },
    private readonly pack: PlayerPack,
    private readonly notify: PlayerListener,
  ) {
    this.gapTimer = new SingleTimer(ports.timers);
    this.sound = new SurahPlayer(ports, pack, {
      rate: () => this.options.rate,
      onChange: (change) => this.publish(change),
      onError: (reason) => this.fail(reason),
      onPosition: (position) => this.publishPosition(position),
      onOutsideJump: () => this.cancelPlans(),
      onAyahEnd: (ayah) => this.endAyah(ayah),
      onSurahEnd: () => this.endSurah(),
      goesOnAfter: (ayah) => this.after(ayah).action === 'go on',
    });
  }

  /** The request that would play on from here. */
  get currentRequest(): PlayRequest {
    const { surah, ayah } = this.state;
    const { stopAfter, queue } = this;
    return { surah, ayah: Math.max(ayah, 1), stopAfter, queue: queue?.snapshot, goesOn: true };
  }

  configure(change: Partial<PlayerOptions>) {
    const before = this.options;
    this.options = { ...before, ...change };
    const { rate, repeat, range } = this.options;
    if (rate !== before.rate && isActive(this.state)) this.sound.setRate(rate);
    const repeatsAnew = repeat !== before.repeat || (range && range !== before.range);
    if (repeatsAnew && this.state.status !== 'idle') this.publish({ reps: 0 });
  }

  /** Sets the translation that follows each ayah. */
  setTranslation(pack: TimedPack) {
    this.sound.setTranslation(pack);
    this.loadTranslation();
  }

  /** Call this when files have been downloaded: the translation of the current surah may be one of them. */
  loadTranslation() {
    if (isActive(this.state)) this.sound.loadTranslation();
  }

  followWords(follows: boolean) {
    if (!follows && this.state.word) this.publish({ word: 0 });
    this.sound.followWords(follows);
  }

  // Opening

  open(surah: number, ayah = 1, mode: OpeningMode = 'fresh', stopAfter = 0) {
    this.queue = null;
    this.stopAfter = stopAfter;
    this.openSurah(surah, ayah, mode);
  }

  /** Plays a playlist from an ayah of its current part on. Skips parts without a file, and names them in a notice. */
  openQueue(list: Queue, ayah = 0, mode: OpeningMode = 'fresh') {
    const queue = new PlayQueue(list);
    const skipped = queue.skipUnplayable(this.isPlayable);
    const { item } = queue;
    const notice: PlayerNotice | null = skipped.length ? { kind: 'queue-skipped', items: skipped } : null;
    this.stopAfter = 0;
    if (!item) {
      this.halt();
      this.replace({ status: 'unavailable', surah: skipped[0]?.surah ?? this.state.surah, notice });
      return;
    }
    this.queue = queue;
    const isInside = !skipped.length && ayah >= item.from && ayah <= item.to;
    this.openSurah(item.surah, isInside ? ayah : item.from, mode, notice ?? undefined);
  }

  private readonly isPlayable = ({ surah }: Pick<Portion, 'surah'>) => this.pack.files.has(surah);

  private openSurah(surah: number, ayah: number, mode: OpeningMode, notice = this.state.notice) {
    this.clearGap();
    this.pausedAfter = null;
    const kept = { surah, queue: this.queue?.info ?? null, notice };
    if (!this.isPlayable({ surah })) {
      this.sound.stop();
      this.replace({ status: 'unavailable', ...kept });
      return;
    }
    const start = this.sound.select(surah, ayah);
    const { range } = this.options;
    if (range && range.surah !== surah) this.turnRepeatOff();
    this.replace({ status: 'loading', ayah: start, positionMs: this.sound.startOf(start), ...kept });
    this.sound.open(start, mode);
  }

  // The end of an ayah

  private after(ayah: number) {
    const { options, stopAfter, partEnd } = this;
    return afterAyah({ ...this.state, ayah, cues: this.sound.cues, options, stopAfter, partEnd });
  }

  /** The last ayah of the playlist's current part, or 0 without a playlist. */
  private get partEnd() {
    return Math.min(this.queue?.item?.to ?? 0, this.sound.cues.length);
  }

  /** Does what is due after an ayah. Returns false if the sound just goes on. */
  private endAyah(ayah: number): boolean {
    const after = this.after(ayah);
    if (after.repeatFinished) {
      this.turnRepeatOff();
      this.publish({ reps: 0, notice: { kind: 'repeat-finished', items: [] } }, { kind: 'repeat-finished' });
    }
    switch (after.action) {
      case 'go on':
        return false;
      case 'next part':
        this.advanceQueue();
        return true;
      case 'go to':
        if (after.isRepeat) this.publish({ reps: this.state.reps + 1 });
        this.goTo(after.ayah, after.quietMs);
        return true;
      case 'pause':
        this.pauseAfter(ayah, after);
        return true;
    }
  }

  private turnRepeatOff() {
    this.options = { ...this.options, repeat: 'off', range: null };
  }

  private pauseAfter(
    ayah: number,
    { reason, sajdah }: { reason: 'stop' | 'sleep' | 'sajdah'; sajdah: boolean },
  ) {
    this.clearGap();
    this.sound.pause();
    this.pausedAfter = ayah === this.sound.cues.length ? 'surah' : 'ayah';
    if (reason === 'stop') {
      this.stopAfter = 0;
      log('quran-stop-after', { surah: this.state.surah, ayah });
    }
    if (reason === 'sleep') this.ports.sleep.choose(null);
    this.publish({
      status: 'paused',
      ayah,
      word: 0,
      gap: false,
      sajdah,
      ...(reason === 'sleep' && sleepPaused()),
    });
  }

  // The end of a surah, or of a playlist's part

  private endSurah() {
    if (this.state.sleep?.kind === 'surah') this.sleepStop();
    else if (!this.endAyah(this.sound.cues.length)) this.playNextSurah();
  }

  private playNextSurah() {
    const { surah, durationMs } = this.state;
    log('quran-ended', { surah });
    if (this.queue) return this.advanceQueue();
    const next = surah + 1;
    if (!this.options.continueNext || next > 114)
      return this.publish({ status: 'ended', positionMs: durationMs, gap: false });
    if (!this.isPlayable({ surah: next })) return this.waitForFile({ surah: next, from: 1, to: 1 });
    const { pauseAfterMs, rate } = this.options;
    this.goTo('next', quietMs(pauseAfterMs, rate, this.sound.cues.at(-1)));
  }

  private advanceQueue() {
    if (this.state.sleep?.kind === 'surah') return this.sleepStop();
    this.queue?.next();
    this.playPart();
  }

  private playPart() {
    const { queue } = this;
    if (!queue) return;
    const { item } = queue;
    if (item && this.isPlayable(item)) return this.openSurah(item.surah, item.from, 'next');
    if (item) return this.waitForFile(item);
    log('quran-queue-ended', { label: queue.info.label });
    this.halt();
    const notice = { kind: 'queue-ended', items: [] } as const;
    this.publish({ status: 'ended', gap: false, word: 0, queue: null, notice });
  }

  /** Ends here, until the missing file has come. */
  private waitForFile(part: Portion) {
    log('quran-next-missing', { surah: part.surah });
    this.sound.suspend();
    const notice = { kind: 'next-missing', items: [part] } as const;
    const positionMs = this.sound.position() ?? this.state.positionMs;
    const queue = this.queue?.info ?? null;
    this.publish(
      { status: 'ended', positionMs, gap: false, word: 0, queue, notice },
      { kind: 'next-missing', part },
    );
  }

  private fail(reason: string) {
    if (!isActive(this.state)) return; // a part has ended before its file, or the failure is known
    this.publish({ status: 'error', reason }, { kind: 'failed', wasPaused: this.state.status === 'paused' });
  }

  // Silences and jumps

  private goTo(target: Target, quiet: number) {
    this.clearGap();
    if (quiet <= 0) return this.jumpToTarget(target);
    this.sound.pause();
    this.afterGap = target;
    this.publish({ ayah: this.sound.finishedAyah || this.state.ayah, word: 0, gap: true });
    this.gapTimer.set(() => this.skipGap(), quiet);
  }

  /** Ends a silence early. */
  skipGap() {
    const { afterGap, state } = this;
    if (state.status !== 'playing' || !state.gap || afterGap === null) return;
    this.clearGap();
    this.jumpToTarget(afterGap);
  }

  private clearGap() {
    this.gapTimer.clear();
    this.afterGap = null;
  }

  private jumpToTarget(target: Target) {
    if (target === 'next') return this.openSurah(this.state.surah + 1, 1, 'next');
    this.sound.finishBefore(target);
    this.moveTo(this.sound.startOf(target), { ayah: target });
  }

  private moveTo(ms: number, change: Partial<PlayerState>) {
    this.sound.seek(ms, this.state.status === 'playing');
    this.publish({ word: 0, positionMs: ms, gap: false, ...change });
  }

  /** Before the user jumps elsewhere, cancels the planned stop, silence and repeats. */
  private resetForJump(ayah: number) {
    this.sound.finishBefore(ayah);
    this.cancelPlans();
  }

  private cancelPlans() {
    this.stopAfter = 0;
    this.pausedAfter = null;
    this.clearGap();
    if (this.state.reps) this.publish({ reps: 0 });
  }

  // What the user does

  toggle() {
    const { status, surah } = this.state;
    if (status === 'playing') this.pause();
    else if (status === 'paused') this.resume();
    else if (status !== 'ended') return;
    else if (this.queue) this.playPart();
    else this.open(surah, this.sound.ayahToReplay);
  }

  pause() {
    if (this.state.status !== 'playing') return;
    this.gapTimer.clear();
    this.sound.pause();
    this.publish({ status: 'paused', gap: false });
  }

  resume() {
    if (this.state.status !== 'paused') return;
    const { afterGap, pausedAfter, queue, sound, options } = this;
    this.afterGap = null;
    this.pausedAfter = null;
    const partEnded = pausedAfter && queue && sound.finishedAyah >= this.partEnd && options.repeat === 'off';
    const moves = afterGap !== null || pausedAfter === 'surah' || partEnded;
    if (!moves) sound.play();
    this.publish({ status: 'playing', sajdah: false });
    if (afterGap !== null) this.jumpToTarget(afterGap);
    else if (pausedAfter === 'surah') this.playNextSurah();
    else if (partEnded) this.advanceQueue();
  }

  seekAyah(wanted: number) {
    if (!isActive(this.state)) return;
    const ayah = this.sound.clampAyah(wanted);
    const { prelude, status } = this.state;
    this.resetForJump(ayah);
    if (!prelude) return this.moveTo(this.sound.startOf(ayah), { ayah, sajdah: false });
    this.publish({ ayah });
    this.sound.playFrom(ayah);
    if (status === 'paused') this.pause();
  }

  stepAyah = (step: number) => this.seekAyah(this.state.ayah + step);

  seekMs(ms: number) {
    if (!isActive(this.state) || !this.sound.cues.length) return;
    const at = clamp(ms || 0, 0, this.sound.lengthMs);
    const ayah = this.sound.ayahAt(at);
    if (this.state.prelude) return this.seekAyah(ayah);
    this.resetForJump(ayah);
    this.moveTo(at, { ayah, sajdah: false });
  }

  seekFraction = (fraction: number) => this.seekMs(clamp(fraction || 0, 0, 1) * this.sound.lengthMs);

  setSleep(choice: SleepChoice | null, now?: number) {
    this.ports.sleep.choose(choice, now);
    this.publish({});
  }

  /** Call this when the minutes until sleep are over. */
  fallAsleep() {
    const wasPlaying = this.state.status === 'playing';
    this.pause();
    this.publish(wasPlaying ? sleepPaused() : {});
  }

  /** Tells it first: Android lets an app in the background end other sounds only while its own is on the lock screen. */
  private sleepStop() {
    this.publish({ notice: { kind: 'sleep-stopped', items: [] } });
    this.stop();
  }

  stop() {
    this.ports.sleep.choose(null);
    this.end();
  }

  private end() {
    this.halt();
    this.stopAfter = 0;
    const { status, surah, ayah, sleep, queue, notice } = this.state;
    if (status !== 'idle' || sleep || queue) this.replace({ status: 'idle', surah, ayah, notice });
  }

  /** Ends this player for good. The sleep timer runs on for the player that takes over. */
  release() {
    this.end();
    this.sound.release();
  }

  /** Stops the sound and leaves the playlist. The caller publishes the new state. */
  private halt() {
    this.clearGap();
    this.pausedAfter = null;
    this.queue = null;
    this.sound.stop();
  }

  // State

  private publishPosition(position: Pick<PlayerState, 'ayah' | 'word' | 'positionMs'>) {
    const { ayah, word, positionMs } = this.state;
    const hasMoved = position.ayah !== ayah || position.word !== word;
    if (hasMoved || Math.abs(position.positionMs - positionMs) >= DRIFT_MS) this.publish(position);
  }

  /** Starts a new state: what isn't given goes back to its default. */
  private replace(state: Partial<PlayerState> & Pick<PlayerState, 'surah'>) {
    const before = this.state.surah;
    this.state = { ...IDLE_PLAYER_STATE, voice: this.pack.meta.kind };
    this.publish(state, state.surah === before ? null : { kind: 'surah-changed' });
  }

  private publish(change: Partial<PlayerState>, event: PlayerEvent | null = null) {
    const before = this.state;
    this.state = { ...before, ...change, sleep: this.ports.sleep.chosen };
    this.notify(this.state, event ?? (beginsAyah(before, this.state) ? { kind: 'ayah-recited' } : null));
  }
}

const beginsAyah = (before: PlayerState, { status, prelude, ayah }: PlayerState) =>
  status === 'playing' && !prelude && ayah > 0 && (ayah !== before.ayah || status !== before.status);
