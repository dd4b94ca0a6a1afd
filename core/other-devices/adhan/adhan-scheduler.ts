import type { FiredLedger } from '@/core/adhan/ledger';
import type { Settings } from '@/core/document/document';
import type { KeyValueStore } from '@/core/document/split-store';
import { toCalcSettings } from '@/core/document/updaters';
import { MINUTE_MS } from '@/core/numbers';
import { addDays, type CivilDate, civilDateAt, placeDateAt, zoneInstant } from '@/core/prayer/civil-date';
import { type AdhanEvent, adhanEvents } from '@/core/prayer/context';
import { ledgerIn } from './ledger-in';

/** How late an adhan or a chime may still sound. */
export const GRACE_MS = 120_000;
/** How early an alarm may wake the app. */
const ALARM_EARLY_MS = 60_000;
const ALARM_DAYS_AHEAD = 2;
const TICK_AFTER_MS = 200;
/** A tick this late means that the TV has slept, or its clock was changed. */
const CLOCK_JUMP_MS = 90_000;

export type TestAdhan = { key: string; prayer: null; at: Date };
export type AlarmData = { prayer?: string; key?: string; test?: string; at?: string };
type Source = 'timer' | 'resume' | 'alarm';

export type SchedulerPlatform<Timer = unknown> = {
  clock: { now(): Date };
  store: KeyValueStore;
  caps: { canWakeAppAtTime: boolean };
  alarms: { clearAll(): void; add(at: Date, data: AlarmData): void };
  timers: { set(run: () => void, ms: number): Timer; clear(timer: Timer): void };
  lifecycle: { onLaunchData(notify: (data: AlarmData) => void): void; onVisible(notify: () => void): void };
};

export type SchedulerHooks = {
  settings(): Settings;
  log(event: string, detail?: object): void;
  onTick(now: Date, reason: 'start' | 'settings' | 'minute' | 'day' | 'resume'): void;
  /** Returns true if it started to play. */
  onDue(event: AdhanEvent | TestAdhan, source: Source): boolean;
};

/** Starts adhans while the app is open, and sets an alarm that wakes it when it isn't. */
export class AdhanScheduler<Timer = unknown> {
  private timer: Timer | null = null;
  private expectedAt = 0;
  private day: CivilDate = '';
  private started = false;
  private test: TestAdhan | null = null;
  private readonly testsPlayed = new Set<string>();
  private readonly ledger: FiredLedger;

  constructor(
    private readonly platform: SchedulerPlatform<Timer>,
    private readonly hooks: SchedulerHooks,
  ) {
    this.ledger = ledgerIn(platform.store, 'velmo.fired');
  }

  start() {
    if (this.started) return;
    this.started = true;
    const now = this.now();
    this.day = this.dayOf(now);
    this.planTick();
    this.arm('start');
    this.guarded('lifecycle', () => {
      const { lifecycle } = this.platform;
      lifecycle.onLaunchData((data) => this.guarded('launch', () => this.onLaunchData(data)));
      lifecycle.onVisible(() => this.guarded('resume', () => this.resume('visible')));
    });
    this.guarded('check', () => this.check(now, 'timer'));
    this.notify(now, 'start');
  }

  settingsChanged() {
    this.arm('settings');
    this.notify(this.now(), 'settings');
  }

  playedKeys = () => this.ledger.all();

  events(from: Date, to: Date): AdhanEvent[] {
    try {
      const settings = this.hooks.settings();
      return settings.setupComplete ? adhanEvents(from, to, toCalcSettings(settings), settings.adhan) : [];
    } catch (error) {
      this.log('schedule-error', { error: String(error) });
      return [];
    }
  }

  /** Plays a test adhan in some minutes. */
  testIn(minutes: number): Date {
    const at = new Date(Math.ceil((Number(this.now()) + minutes * MINUTE_MS) / MINUTE_MS) * MINUTE_MS);
    this.test = { key: `test:${Number(at)}`, prayer: null, at };
    this.arm('test');
    return at;
  }

  onLaunchData(data: AlarmData) {
    this.log('launch-data', { data });
    const now = this.now();
    const { prayer, key, test, at } = data;
    if (test) {
      const told = at ? { key: key ?? `test:${at}`, prayer: null, at: new Date(Number(at)) } : null;
      if (!this.checkTest(now, 'alarm', ALARM_EARLY_MS, told)) this.log('alarm-no-adhan', { test: true });
    } else if ((prayer || key) && !this.check(now, 'alarm', ALARM_EARLY_MS, key)) {
      this.log('alarm-no-adhan', { prayer, key: key ?? null });
    }
  }

  resume(reason: 'visible' | 'clock-jump') {
    const now = this.now();
    this.planTick();
    this.log('resume', { reason });
    this.day = this.dayOf(now);
    this.arm('resume');
    this.guarded('check', () => this.check(now, 'resume'));
    this.notify(now, 'resume');
  }

  tick() {
    const now = this.now();
    if (Number(now) - this.expectedAt > CLOCK_JUMP_MS)
      return this.guarded('resume', () => this.resume('clock-jump'));
    this.planTick();
    const day = this.dayOf(now);
    const isNew = day !== this.day;
    this.day = day;
    if (isNew) this.arm('day');
    this.guarded('check', () => this.check(now, 'timer'));
    this.notify(now, isNew ? 'day' : 'minute');
  }

  private check(now: Date, source: Source, early = 0, key?: string): number {
    if (!key && this.checkTest(now, source, early)) return 1;
    const due = this.events(new Date(Number(now) - GRACE_MS), new Date(Number(now) + early));
    const called = due.filter(
      (event) =>
        (!key || event.key === key) && !this.ledger.has(event.key) && this.hooks.onDue(event, source),
    );
    for (const event of called) {
      this.ledger.add(event.key, this.dayOf(now));
      this.log('adhan-due', { key: event.key, source, lateMs: Number(now) - Number(event.at) });
    }
    return called.length;
  }

  private checkTest(now: Date, source: Source, early: number, told: TestAdhan | null = null): boolean {
    const test = this.test ?? told;
    if (!test || this.testsPlayed.has(test.key)) return false;
    const lateMs = Number(now) - Number(test.at);
    if (!(lateMs >= -early && lateMs <= GRACE_MS) || !this.hooks.onDue(test, source)) return false;
    this.testsPlayed.add(test.key);
    this.test = null;
    this.log('adhan-due', { key: test.key, source, lateMs });
    return true;
  }

  private arm(reason: string) {
    const { alarms, caps } = this.platform;
    if (!caps.canWakeAppAtTime) return;
    try {
      const now = this.now();
      const zone = this.hooks.settings().location.zone ?? '';
      const today = placeDateAt(now, zone);
      const end = zoneInstant(addDays(today, ALARM_DAYS_AHEAD + 1), 0, zone);
      const coming = this.events(zoneInstant(today, 0, zone), end).filter(({ at }) => at > now);
      const test = this.test && this.test.at > now ? this.test : null;
      alarms.clearAll();
      for (const { at, prayer, key } of coming) alarms.add(at, { prayer, key });
      if (test) alarms.add(test.at, { test: '1', key: test.key, at: String(Number(test.at)) });
      const next = coming.slice(0, 5).map(({ key, at }) => `${key} ${clockOf(at)}`);
      this.log('alarms-armed', {
        reason,
        count: coming.length,
        ...(test && { test: clockOf(test.at) }),
        next,
      });
    } catch (error) {
      this.log('alarms-error', { reason, error: String(error) });
    }
  }

  private planTick() {
    const { timers } = this.platform;
    if (this.timer !== null) timers.clear(this.timer);
    const now = Number(this.now());
    this.expectedAt = (Math.floor(now / MINUTE_MS) + 1) * MINUTE_MS + TICK_AFTER_MS;
    this.timer = timers.set(() => this.tick(), this.expectedAt - now);
  }

  private now = () => this.platform.clock.now();

  private dayOf(now: Date): CivilDate {
    try {
      return placeDateAt(now, this.hooks.settings().location.zone ?? '');
    } catch {
      return civilDateAt(now);
    }
  }

  private notify = (now: Date, reason: Parameters<SchedulerHooks['onTick']>[1]) =>
    this.guarded('onTick', () => this.hooks.onTick(now, reason));

  private log(event: string, detail?: object) {
    try {
      this.hooks.log(event, detail);
    } catch {} // the adhans go on without a log
  }

  /** A step that fails must not cost the next adhan. */
  private guarded(step: string, run: () => unknown) {
    try {
      run();
    } catch (error) {
      this.log('scheduler-error', { step, error: String(error) });
    }
  }
}

const clockOf = (at: Date) =>
  [at.getHours(), at.getMinutes()].map((part) => String(part).padStart(2, '0')).join(':');
