import { type AyahCue, ayahAt, type PackFiles } from '@/core/content/packs';
import type { QuranPack } from '@/core/content/terms';
import { log } from '@/core/document/log';
import { clamp } from '@/core/numbers';
import { afterAyah, quietMs } from '@/core/player/after-ayah';
import { type Opening, type OpeningMode, openingsOf } from '@/core/player/openings';
import { PlayQueue } from '@/core/player/play-queue';
import type { MediaPlayerPort, TimersPort } from '@/core/player/ports';
import type { SleepChoice, SleepTimer } from '@/core/player/sleep';
import { jumpedTo, shownAyah, shownWord } from '@/core/player/sound-place';
import {
  DEFAULT_PLAYER_OPTIONS,
  IDLE_PLAYER_STATE,
  isActive,
  type PlayerNotice,
  type PlayerOptions,
  type PlayerState,
  type PlayRequest,
  type Queue,
} from '@/core/player/state';
import { PlaybackTicker, SingleTimer } from '@/core/player/timers';
import { type PlayedPack, TranslationPlayer } from '@/core/player/translation-player';
import type { Portion } from '@/core/quran/units';

export type PlayerPack = PlayedPack & {
  meta: Pick<QuranPack, 'kind' | 'leadMs'>;
  /** Where the openings come from, when not from the pack itself. */
  preludes?: PackFiles;
};

type PlayerPorts = { voice: MediaPlayerPort; second: MediaPlayerPort; timers: TimersPort; sleep: SleepTimer };

/** Where to go on after a silence: an ayah, or the next surah. */
type Target = number | 'next';

const asleep = (): Partial<PlayerState> => ({ notice: { kind: 'sleep-paused', items: [] } });

/** How often to look whether a sound has begun. */
const POLL_MS = 50;
/** How far the told position may fall behind when nothing else changes. */
const DRIFT_MS = 1000;

/**
 * Plays one voice surah by surah, follows its ayahs and words, and does at the end of each ayah what was asked for:
 * pause, repeat, be silent, say the translation, or go on elsewhere.
 */
export class QuranPlayer {
  state: PlayerState = IDLE_PLAYER_STATE;
  options: PlayerOptions = DEFAULT_PLAYER_OPTIONS;

  private readonly translation: TranslationPlayer;
  private cues: readonly AyahCue[] = [];
  /** The last ayah whose end was dealt with. */
  private passed = 0;
  private followsWords = false;

  private queue: PlayQueue | null = null;
  /** The last ayah of the queue's present part. */
  private until = 0;
  private stopAfter = 0;
  private held: Target | null = null;
  /** Set while paused between two ayahs, or after the last one of a surah. */
  private pausedAfter: 'ayah' | 'surah' | null = null;

  private readonly pulse: PlaybackTicker;
  private readonly gapAlarm: SingleTimer;

  constructor(
    private readonly ports: PlayerPorts,
    private readonly pack: PlayerPack,
    private readonly notify: (state: PlayerState) => void,
  ) {
    this.translation = new TranslationPlayer(ports.second, () => this.endInterlude());
    this.pulse = new PlaybackTicker(
      ports.timers,
      () => this.tick(),
      () => this.options.rate,
    );
    this.gapAlarm = new SingleTimer(ports.timers);
  }

  /** What plays, as it would have to be asked for to go on here. */
  get currentRequest(): PlayRequest {
    const { surah, ayah } = this.state;
    const { stopAfter, queue } = this;
    return { surah, ayah: Math.max(ayah, 1), stopAfter, queue: queue?.rest, goesOn: true };
  }

  configure(change: Partial<PlayerOptions>) {
    const before = this.options;
    this.options = { ...before, ...change };
    const { rate, repeat, range } = this.options;
    if (rate !== before.rate && isActive(this.state)) {
      this.ports.voice.setRate(rate);
      this.translation.setRate(rate);
    }
    if (repeat !== before.repeat || (range && range !== before.range)) this.publish({ reps: 0 });
  }

  /** The translation that follows each ayah. */
  setTranslation(pack: PlayedPack) {
    this.translation.pack = pack;
    this.loadTranslation();
  }

  /** To be called when files have come: the translation of what sounds may be one of them. */
  loadTranslation() {
    if (isActive(this.state)) this.translation.load(this.state.surah, this.options.rate);
  }

  followWords(follows: boolean) {
    this.followsWords = follows;
    if (!follows && this.state.word) this.publish({ word: 0 });
    this.pulse.refresh();
  }

  // Opening

  open(surah: number, ayah = 1, mode: OpeningMode = 'fresh', stopAfter = 0) {
    this.queue = null;
    this.until = 0;
    this.stopAfter = stopAfter;
    this.openSurah(surah, ayah, mode);
  }

  /** Plays a list from an ayah of its present part on. Parts without a sound are passed over, and named. */
  openQueue(list: Queue, ayah = 0, mode: OpeningMode = 'fresh') {
    const queue = new PlayQueue(list);
    const skipped = queue.settle(this.isPlayable);
    const { item } = queue;
    const notice: PlayerNotice | null = skipped.length ? { kind: 'queue-skipped', items: skipped } : null;
    this.stopAfter = 0;
    if (!item) {
      this.halt();
      this.replace({ status: 'unavailable', surah: skipped[0]?.surah ?? this.state.surah, notice });
      return;
    }
    this.queue = queue;
    const inside = !skipped.length && ayah >= item.from && ayah <= item.to;
    this.openItem(item, inside ? ayah : item.from, mode, notice ?? undefined);
  }

  private readonly isPlayable = ({ surah }: Portion) => this.pack.files.has(surah);

  private openItem({ surah, to }: Portion, ayah: number, mode: OpeningMode, notice?: PlayerNotice) {
    this.openSurah(surah, ayah, mode, notice);
    this.until = Math.min(to, this.cues.length);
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
    if (item && this.isPlayable(item)) return this.openItem(item, item.from, 'next');
    if (item) return this.awaitNext(item);
    log('quran-queue-ended', { label: queue.info.label });
    this.halt();
    const notice = { kind: 'queue-ended', items: [] } as const;
    this.publish({ status: 'ended', gap: false, word: 0, queue: null, notice });
  }

  /** Ends for now: somebody has to bring what comes next. */
  private awaitNext(part: Portion) {
    log('quran-next-missing', { surah: part.surah });
    this.pulse.stop();
    this.translation.drop();
    this.ports.voice.pause();
    const notice = { kind: 'next-missing', items: [part] } as const;
    const positionMs = this.ports.voice.position() ?? this.state.positionMs;
    const queue = this.queue?.info ?? null;
    this.publish({ status: 'ended', positionMs, gap: false, word: 0, queue, notice });
  }

  private openSurah(surah: number, ayah: number, mode: OpeningMode, notice = this.state.notice) {
    this.pulse.stop();
    this.clearGap();
    this.translation.drop();
    this.pausedAfter = null;
    const kept = { surah, queue: this.queue?.info ?? null, notice };
    if (!this.pack.files.has(surah)) {
      this.ports.voice.stop();
      this.replace({ status: 'unavailable', ...kept });
      return;
    }
    this.cues = this.pack.timings.cues(surah);
    if (this.options.range && this.options.range.surah !== surah)
      this.options = { ...this.options, repeat: 'off', range: null };
    const start = clamp(ayah, 1, Math.max(this.cues.length, 1));
    this.passed = start - 1;
    this.replace({ status: 'loading', ayah: start, positionMs: this.startOf(start), ...kept });
    const files = this.pack.preludes ?? this.pack.files;
    this.proceed(openingsOf(files, surah, start, mode), surah, start);
  }

  private proceed([opening, ...rest]: readonly Opening[], surah: number, ayah: number) {
    if (!opening) return this.loadSurah(surah, ayah);
    const { which, address } = opening;
    this.publish({ status: 'playing', prelude: which, word: 0, positionMs: 0, durationMs: 0, gap: false });
    const { voice } = this.ports;
    voice.load(address, {
      onEnded: () => this.proceed(rest, surah, ayah),
      onError: (reason) => {
        log('quran-prelude-error', { which, reason });
        this.proceed(rest, surah, ayah);
      },
    });
    voice.setRate(this.options.rate);
    voice.play();
  }

  private loadSurah(surah: number, ayah: number) {
    const { voice } = this.ports;
    this.publish({ status: 'loading', prelude: null });
    voice.load(this.pack.files.url(surah), {
      onReady: (durationMs) => {
        this.publish({ durationMs });
        this.pulse.refresh();
      },
      onEnded: () => this.fileEnded(),
      onError: (reason) => {
        this.pulse.stop();
        log('quran-error', { surah, reason });
        this.publish({ status: 'error', reason });
      },
    });
    voice.setRate(this.options.rate);
    if (this.startOf(ayah) > 0) voice.seek(this.startOf(ayah));
    voice.play();
    log('quran-play', { surah, ayah });
    this.publish({ status: 'playing' });
    this.pulse.start();
    this.loadTranslation();
  }

  /** The first ayah begins with its file, whatever was measured. */
  private startOf = (ayah: number) => (ayah > 1 ? (this.cues[ayah - 1]?.startMs ?? 0) : 0);

  // Following the sound

  private tick() {
    const { state } = this;
    if (state.status !== 'playing' || state.gap || state.prelude) return;
    if (this.translation.ayah) {
      const left = this.translation.left();
      if (left <= 0) this.endInterlude();
      else this.pulse.tickWithin(left);
      return;
    }
    const at = this.ports.voice.position();
    if (!state.durationMs || at === null) return this.pulse.tickWithin(POLL_MS);
    const jumped = jumpedTo({ cues: this.cues, at, playing: this.passed + 1 });
    if (jumped) this.resetForJump(jumped); // what was left out isn't to be said
    // The last ayah ends with its file.
    while (this.passed + 1 < this.cues.length && at >= this.cues[this.passed].endMs) {
      this.passed += 1;
      if (this.translation.can(this.passed)) return this.startInterlude(this.passed);
      if (this.boundary(this.passed)) return;
    }
    const playing = this.passed + 1;
    const follows = () => !this.translation.can(playing) && this.after(playing).does === 'go on';
    const ayah = shownAyah({ cues: this.cues, at, playing }, this.pack.meta.leadMs, follows);
    const word = this.wordAt(ayah, at);
    const next = this.cues[playing];
    if (next) {
      this.pulse.tickWithin(this.cues[this.passed].endMs - at);
      this.pulse.tickWithin(next.startMs - this.pack.meta.leadMs - at);
    }
    if (ayah !== state.ayah || word !== state.word || Math.abs(at - state.positionMs) >= DRIFT_MS)
      this.publish({ ayah, word, positionMs: at });
  }

  private wordAt(ayah: number, at: number): number {
    if (!this.followsWords || !ayah) return 0;
    const words = this.pack.timings.words(this.state.surah, ayah);
    const { word, dueIn } = shownWord(words, at, this.options.rate);
    this.pulse.tickWithin(dueIn);
    return word;
  }

  // The end of an ayah

  private after = (ayah: number) => {
    const { cues, options, stopAfter, until } = this;
    return afterAyah({ ...this.state, ayah, cues, options, stopAfter, until });
  };

  /** Does what is due after an ayah; false when the sound just goes on. */
  private boundary(ayah: number): boolean {
    const after = this.after(ayah);
    if (after.repeated) {
      this.options = { ...this.options, repeat: 'off', range: null };
      this.publish({ reps: 0, notice: { kind: 'repeat-finished', items: [] } });
    }
    switch (after.does) {
      case 'go on':
        return false;
      case 'next part':
        this.advanceQueue();
        return true;
      case 'go to':
        if (after.again) this.publish({ reps: this.state.reps + 1 });
        this.goTo(after.ayah, after.quietMs);
        return true;
      case 'pause':
        this.pauseAfter(ayah, after);
        return true;
    }
  }

  private pauseAfter(
    ayah: number,
    { for: why, sajdah }: { for: 'stop' | 'sleep' | 'sajdah'; sajdah: boolean },
  ) {
    this.clearGap();
    this.ports.voice.pause();
    this.pausedAfter = ayah === this.cues.length ? 'surah' : 'ayah';
    if (why === 'stop') {
      this.stopAfter = 0;
      log('quran-stop-after', { surah: this.state.surah, ayah });
    }
    if (why === 'sleep') this.ports.sleep.choose(null);
    this.publish({ status: 'paused', ayah, word: 0, gap: false, sajdah, ...(why === 'sleep' && asleep()) });
  }

  // The end of a surah

  private fileEnded() {
    const last = this.cues.length;
    const said = this.passed >= last;
    this.passed = last;
    if (!said && this.translation.can(last)) this.startInterlude(last);
    else this.surahEnded();
  }

  private surahEnded() {
    if (this.state.sleep?.kind === 'surah') this.sleepStop();
    else if (!this.boundary(this.cues.length)) this.finishSurah();
  }

  private finishSurah() {
    const { surah, durationMs } = this.state;
    log('quran-ended', { surah });
    if (this.queue) return this.advanceQueue();
    const next = surah + 1;
    const wanted = this.options.continueNext && next <= 114;
    if (wanted && this.pack.files.has(next)) {
      const { pauseAfterMs, rate } = this.options;
      return this.goTo('next', quietMs(pauseAfterMs, rate, this.cues.at(-1)));
    }
    if (wanted) return this.awaitNext({ surah: next, from: 1, to: 1 });
    this.pulse.stop();
    this.publish({ status: 'ended', positionMs: durationMs, gap: false });
  }

  // The translation in between

  private startInterlude(ayah: number) {
    this.ports.voice.pause();
    this.translation.say(ayah);
    this.publish({ ayah, word: 0, positionMs: this.cues[ayah - 1].endMs, voice: 'translation' });
  }

  private endInterlude() {
    const { ayah } = this.translation;
    this.translation.silence();
    this.publish({ voice: this.ownVoice });
    if (ayah === this.cues.length) this.surahEnded();
    else if (!this.boundary(ayah) && this.state.status === 'playing') this.ports.voice.play();
  }

  private get ownVoice() {
    return this.pack.meta.kind;
  }

  // Silences

  private goTo(target: Target, quiet: number) {
    this.clearGap();
    if (quiet <= 0) return this.jumpToTarget(target);
    this.ports.voice.pause();
    this.held = target;
    this.publish({ ayah: this.passed || this.state.ayah, word: 0, gap: true });
    this.gapAlarm.set(() => this.skipGap(), quiet);
  }

  /** Ends a silence. */
  skipGap() {
    const { held, state } = this;
    if (state.status !== 'playing' || !state.gap || held === null) return;
    this.clearGap();
    this.jumpToTarget(held);
  }

  private clearGap() {
    this.gapAlarm.clear();
    this.held = null;
  }

  private jumpToTarget(target: Target) {
    if (target === 'next') return this.openSurah(this.state.surah + 1, 1, 'next');
    this.passed = target - 1;
    this.moveTo(this.startOf(target), { ayah: target });
  }

  private moveTo(ms: number, change: Partial<PlayerState>) {
    this.ports.voice.seek(ms);
    if (this.state.status === 'playing') this.ports.voice.play();
    this.publish({ word: 0, positionMs: ms, gap: false, ...change });
    this.pulse.refresh();
  }

  // What a listener does

  toggle() {
    const { status, surah } = this.state;
    if (status === 'playing') this.pause();
    else if (status === 'paused') this.resume();
    else if (status !== 'ended') return;
    else if (this.queue) this.playPart();
    else this.open(surah, 1);
  }

  pause() {
    if (this.state.status !== 'playing') return;
    this.gapAlarm.clear(); // where to go on is kept
    if (this.translation.ayah) this.translation.pause();
    else this.ports.voice.pause();
    this.publish({ status: 'paused', gap: false });
  }

  resume() {
    if (this.state.status !== 'paused') return;
    const { held, pausedAfter } = this;
    this.held = null;
    this.pausedAfter = null;
    const partEnded = pausedAfter && this.queue && this.passed >= this.until && this.options.repeat === 'off';
    const moves = held !== null || pausedAfter === 'surah' || partEnded;
    if (!moves && this.translation.ayah) this.translation.resume();
    else if (!moves) this.ports.voice.play();
    this.publish({ status: 'playing', sajdah: false });
    if (held !== null) this.jumpToTarget(held);
    else if (pausedAfter === 'surah') this.finishSurah();
    else if (partEnded) this.advanceQueue();
  }

  seekAyah(wanted: number) {
    if (!isActive(this.state)) return;
    const ayah = clamp(wanted, 1, Math.max(this.cues.length, 1));
    const opening = this.state.prelude !== null;
    this.resetForJump(ayah);
    if (!opening) return this.moveTo(this.startOf(ayah), { ayah, sajdah: false });
    this.publish({ ayah });
    const paused = this.state.status === 'paused';
    this.loadSurah(this.state.surah, ayah);
    if (paused) this.pause();
  }

  stepAyah = (step: number) => this.seekAyah(this.state.ayah + step);

  seekMs(ms: number) {
    if (!isActive(this.state) || !this.cues.length) return;
    const at = clamp(ms || 0, 0, this.lengthMs);
    const ayah = Math.max(ayahAt(this.cues, at), 1);
    if (this.state.prelude) return this.seekAyah(ayah);
    this.resetForJump(ayah);
    this.moveTo(at, { ayah, sajdah: false });
  }

  seekFraction = (fraction: number) => this.seekMs(clamp(fraction || 0, 0, 1) * this.lengthMs);

  private get lengthMs() {
    return this.state.durationMs || (this.cues.at(-1)?.endMs ?? 0);
  }

  /** A jump ends all that was meant for the place it leaves. */
  private resetForJump(ayah: number) {
    this.stopAfter = 0;
    this.pausedAfter = null;
    this.clearGap();
    if (this.translation.ayah) {
      this.translation.silence();
      this.publish({ voice: this.ownVoice });
    }
    this.passed = ayah - 1;
    if (this.state.reps) this.publish({ reps: 0 });
  }

  setSleep(choice: SleepChoice | null, now?: number) {
    this.ports.sleep.choose(choice, now);
    this.publish({});
  }

  /** To be called when the minutes until sleep are over. */
  fallAsleep() {
    const plays = this.state.status === 'playing';
    this.pause();
    this.publish(plays ? asleep() : {});
  }

  private sleepStop() {
    this.stop();
    this.publish({ notice: { kind: 'sleep-stopped', items: [] } });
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

  /** Ends this player for good. Another one may go on until the time to sleep. */
  release() {
    this.end();
    this.ports.voice.release();
    this.ports.second.release();
  }

  private halt() {
    this.pulse.stop();
    this.clearGap();
    this.pausedAfter = null;
    this.queue = null;
    this.until = 0;
    this.translation.drop();
    this.ports.voice.stop();
  }

  private replace(state: Partial<PlayerState>) {
    this.state = { ...IDLE_PLAYER_STATE, voice: this.ownVoice };
    this.publish(state);
  }

  private publish(change: Partial<PlayerState>) {
    this.state = { ...this.state, ...change, sleep: this.ports.sleep.chosen };
    this.notify(this.state);
  }
}
