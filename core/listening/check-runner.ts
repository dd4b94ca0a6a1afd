import type { TasmiReport } from '@/core/hifz/report';
import type { AyahRecite } from '@/core/player/ayah-recite';
import type { TimersPort } from '@/core/player/ports';
import { ayahsOf } from '@/core/player/range';
import { SingleTimer } from '@/core/player/timers';
import type { QuranText } from '@/core/quran/text';
import type { Portion } from '@/core/quran/units';
import { Subscribers } from '@/core/subscribers';
import type { Passage } from '@/recognition/quran/places';
import { listenerAyah } from './check-view';
import { shownWords } from './free-view';
import type { Recorder } from './listener';
import type { StartResult } from './listener-runner';
import type { ListenerState } from './listener-state';
import { heardWhileFinding, TasmiCheck, type TasmiPorts } from './tasmi-check';

export type CheckState = {
  /** "finding": listens anywhere for the place that the reciter wants to be checked from. */
  phase: 'ready' | 'finding' | 'listening' | 'report';
  range: Portion;
  /** Whether `range` is the place that was found, and no longer the one that was asked for. */
  placeFound: boolean;
  /** Set in the phase "report". */
  report: TasmiReport | null;
  isReportSaved: boolean;
  /** When the reciter marked a mistake of the app, in seconds of listening. */
  misses: readonly number[];
  /** Whether the reciter is looking at the text. */
  peeking: boolean;
};

/** A running check or search. All times in ms. */
type Run = {
  startedAt: number;
  /** When another screen covered this one. */
  interruptedAt: number | null;
  /** When the report was first saved, as the user left the app. Later ones have the same time, and replace it. */
  savedAt: number | null;
};

type CheckRunnerPorts = {
  /** Stops by itself when another screen covers this one, and doesn't start behind it. */
  listener: {
    read(): ListenerState;
    subscribe(notify: () => void): () => void;
    /** Null follows the reciter anywhere. */
    start(passage: Passage | null, recorder: Recorder | null): Promise<StartResult>;
    setPassage(passage: Passage): void;
    stop(): Promise<void>;
  };
  /** The sound of the check, if the user contributes it. */
  recording: {
    /** Asks the user, then calls `start`. Drops the recording unless that returns "listening". */
    offer(range: Portion, start: (recorder: Recorder | null) => Promise<StartResult>): Promise<StartResult>;
    mark(seconds: number): void;
    /** Saves the recording, if there is one. */
    finish(): Promise<void>;
    /** Deletes the recording to make room. Returns false if there is none. */
    giveUp(): boolean;
  };
  /** `sayWords` helps a reciter who is stuck, if the user wants that. */
  recite: Pick<AyahRecite, 'sayWords' | 'stop'>;
  playHaptic: TasmiPorts['playHaptic'];
  text: QuranText;
  /** Returns whether it was saved. */
  saveReport(report: TasmiReport): boolean;
  /** Called once for each check, even if its report couldn't be saved. */
  onReport(report: TasmiReport): void;
  timers: TimersPort;
  now(): number;
};

/**
 * Leads a screen through its recitation checks: starts and stops the listener, and saves the report and the recording.
 * Each check ends in one report, unless the user leaves the screen for good. `TasmiCheck` judges the recitation.
 */
export class CheckRunner {
  private state: CheckState;
  private readonly subscribers = new Subscribers();
  private check: TasmiCheck | null = null;
  /** Null as soon as the check or search is ending. */
  private running: Run | null = null;
  private readonly endTimer: SingleTimer;

  constructor(
    range: Portion,
    private readonly ports: CheckRunnerPorts,
  ) {
    this.endTimer = new SingleTimer(ports.timers);
    this.state = {
      phase: 'ready',
      range,
      placeFound: false,
      report: null,
      isReportSaved: true,
      misses: [],
      peeking: false,
    };
  }

  read = () => this.state;

  subscribe = this.subscribers.add;

  /** How the running check went so far; null if none is running. */
  reportSoFar = () => this.check?.session.report(0) ?? null;

  /** Follows the listener. Call the returned function when the user leaves the screen for good. */
  attach = () => {
    const stopFollowing = this.ports.listener.subscribe(() => this.follow());
    return () => {
      stopFollowing();
      this.endTimer.clear();
      if (this.running) void this.ports.recording.finish();
    };
  };

  startCheck = async () => {
    const { range } = this.state;
    const { listener, recording } = this.ports;
    const passage = { surah: range.surah, ayah: range.from, ayahEnd: range.to };
    const began = await recording.offer(range, (recorder) => listener.start(passage, recorder));
    if (began !== 'listening') return;
    this.running = this.newRun();
    this.check = this.openCheck(range);
    this.set({ phase: 'listening' });
  };

  startFinding = async () => {
    if ((await this.ports.listener.start(null, null)) !== 'listening') return;
    this.running = this.newRun();
    this.set({ phase: 'finding' });
  };

  /** Checks from the found place to the end of the surah. Ayahs that were recited while it was searched count. */
  confirmFound = () => {
    if (!this.running) return;
    const { listener } = this.ports;
    const found = listener.read();
    const { surah, ayah } = found;
    const to = ayahsOf(surah);
    const range = { surah, from: heardWhileFinding(found.matched, found), to };
    this.check = this.openCheck(range, found);
    this.check.session.cursor(surah, ayah);
    listener.setPassage({ surah, ayah, ayahEnd: to });
    this.set({ phase: 'listening', range, placeFound: true });
  };

  /** Ends the check with its report, or the search without one. Does nothing if neither runs. */
  finish = async () => {
    const { running } = this;
    if (!running) return;
    this.running = null;
    const { listener, recite, recording, now, onReport } = this.ports;
    const seconds = this.secondsOf(running);
    this.endTimer.clear();
    this.set({ peeking: false });
    recite.stop();
    await listener.stop();
    const { check } = this;
    this.check = null;
    if (!check) return this.set({ phase: 'ready' });
    check.finish(listener.read());
    const report = check.session.report(seconds, running.savedAt ?? now());
    this.saveReport(report);
    void recording.finish();
    onReport(report);
  };

  /** Call this when the user leaves the app, since the phone may end it. The report at the end replaces this one. */
  saveSoFar = () => {
    const { running, check, ports } = this;
    if (!running || !check) return;
    running.savedAt ??= ports.now();
    const report = check.session.report(this.secondsOf(running), running.savedAt);
    // An ayah that was only begun doesn't count as reached: a revision would go on with its next part.
    const last = report.ayahs.findLast(({ mark }) => mark !== 'unheard');
    if (last) ports.saveReport({ ...report, reached: last.ayah });
  };

  /** Shows the report, and whether it could be saved. On a full phone, deletes the recording to make room for it. */
  saveReport = (report: TasmiReport) => {
    const { saveReport, recording } = this.ports;
    const isReportSaved = saveReport(report) || (recording.giveUp() && saveReport(report));
    this.set({ phase: 'report', report, isReportSaved });
  };

  again = () => {
    this.ports.recite.stop();
    this.set({ phase: 'ready', report: null, misses: [] });
  };

  /** Call this when the user returns to the screen. Ends a check that was interrupted. */
  onReturn = () => {
    if (this.running && this.running.interruptedAt !== null) void this.finish();
  };

  peek = (on: boolean) => {
    const { check } = this;
    const heard = this.ports.listener.read();
    const peeking = on && check !== null && heard.phase === 'listening';
    if (peeking) check.peek(listenerAyah(heard, check.range), heard);
    this.set({ peeking });
  };

  markMiss = () => {
    const { elapsedSeconds } = this.ports.listener.read();
    this.ports.recording.mark(elapsedSeconds);
    this.set({ misses: [...this.state.misses, elapsedSeconds] });
  };

  private newRun = (): Run => ({ startedAt: this.ports.now(), interruptedAt: null, savedAt: null });

  private secondsOf({ startedAt, interruptedAt }: Run) {
    return ((interruptedAt ?? this.ports.now()) - startedAt) / 1000;
  }

  private follow() {
    const { running, check } = this;
    if (!running) return;
    const state = this.ports.listener.read();
    check?.follow(state);
    if (state.phase === 'error' && !check) void this.finish();
    if (state.phase === 'stopping' || state.phase === 'stopped') running.interruptedAt ??= this.ports.now();
  }

  private openCheck(range: Portion, found?: ListenerState) {
    const { text, playHaptic, recite } = this.ports;
    return new TasmiCheck(
      range,
      {
        wordsOf: (ayah) => shownWords(text, range.surah, ayah),
        playHaptic,
        reciteWords: (...words) => recite.sayWords(range.surah, ...words),
        endCheck: (afterMs) => this.endTimer.set(this.finish, afterMs),
      },
      found,
    );
  }

  private set(change: Partial<CheckState>) {
    this.state = { ...this.state, ...change };
    this.subscribers.notify();
  }
}
