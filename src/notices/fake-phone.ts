import { DAY_MS } from '@/core/numbers';
import { memoryStorage } from '@/core/stored/in-memory';
import type { Notice, NoticeChannel, Notices } from '@/src/platform/notices.types';
import type { NoticePhone } from './scheduler';

/** How a notice was heard: a sound file, or one of these. */
type NoticeSound = string | 'vibrates' | 'silent';
export type Shown = { id: string; at: number; due: number; heard: NoticeSound };

/** While so many notices of an app stand, Android shows no other one. */
const MOST_STANDING = 25;

/**
 * For tests: an Android phone whose clock can be set. Like a real one it can lose its alarms and still list the
 * notices.
 */
export class FakePhone implements NoticePhone {
  /** The phone's clock. */
  time: number;
  granted = true;
  /** Whether the open app is starting or busy. Without its own module, the phone then drops the notices that fall due. */
  busy = false;
  /** Those notices, each with the time at which it was dropped. */
  readonly dropped: Notice[] = [];
  exact = true;
  /** Calls fail while this returns true. */
  refuses = () => false;
  calls = 0;
  listed = new Map<string, Notice & { at: number }>();
  /** All notices that the phone has shown. */
  shown: Shown[] = [];
  /** Whether the build has `AwakeNotices.kt`, which shows every notice, and removes old ones with each alarm. */
  hasOwnModule = true;
  /** When each of the notices was shown that nobody has cleared away, by its id. */
  private readonly standing = new Map<string, number>();
  private channels = new Map<string, NoticeChannel>();
  private alarms = new Map<string, number>();
  private readonly stored = memoryStorage();

  constructor(time: number) {
    this.time = time;
  }

  readonly now = () => new Date(this.time);
  readonly exactAlarmsAllowed = async () => this.exact;
  readonly device = this.stored('velmo.person.device.v1');
  readonly plan = this.stored('velmo.adhan.plan');
  readonly called = this.stored('velmo.adhan.played');

  readonly notices: Notices = {
    permission: async () => ({ granted: this.granted, canAskAgain: false }),
    askPermission: async () => ({ granted: this.granted, canAskAgain: false }),
    setChannel: (channel) => this.call(() => void this.channels.set(channel.id, channel)),
    deleteChannel: () => this.call(() => {}),
    setCategory: () => this.call(() => {}),
    schedule: (notice) =>
      this.call(() => {
        const { id, at } = notice;
        this.alarms.delete(id);
        this.listed.delete(id);
        if (at === undefined) this.show({ ...notice, at: this.time });
        else if (at > this.time) {
          this.listed.set(id, { ...notice, at });
          this.alarms.set(id, at + (this.exact ? 0 : (at / 60_000) % 60) * 60_000);
        }
      }),
    cancel: (id) =>
      this.call(() => {
        this.alarms.delete(id);
        this.listed.delete(id);
      }),
    dismiss: async (id) => void this.standing.delete(id),
    pending: async () => new Map([...this.listed].map(([id, { at }]) => [id, at])),
    shown: async () => [...this.standing.keys()],
    whileOpen: () => {},
    onResponse: () => () => {},
  };

  /** Lets time pass, or sets the clock ahead. */
  goTo(time: number) {
    const due = [...this.alarms].filter(([, rings]) => rings <= time).sort(([, a], [, b]) => a - b);
    for (const [id, rings] of due) {
      const notice = this.listed.get(id);
      this.time = Math.max(this.time, rings);
      this.alarms.delete(id);
      this.listed.delete(id);
      if (this.hasOwnModule) this.removeOld();
      if (notice) this.show(notice);
    }
    this.time = time;
  }

  private removeOld() {
    for (const [id, at] of this.standing)
      if (/\d{4}-\d{2}-\d{2}/.test(id) && !id.startsWith('runs-out:') && at < this.time - DAY_MS)
        this.standing.delete(id);
  }

  /** Stops the app as in the phone's settings: its alarms are gone, without any sign of it. */
  stopByForce() {
    this.alarms.clear();
  }

  /** Starts the app, which takes `ms` until it can show notices. */
  start(ms: number) {
    this.busy = true;
    this.goTo(this.time + ms);
    this.busy = false;
  }

  private show(notice: Notice & { at: number }) {
    const { id, at, channel, sound, vibration } = notice;
    const isDropped = this.busy && !this.hasOwnModule;
    if (isDropped) this.dropped.push({ ...notice, at: this.time });
    if (isDropped || !this.granted || this.standing.size >= MOST_STANDING) return;
    const { sound: tone, vibration: buzz } = this.channels.get(channel) ?? {
      sound: 'default',
      vibration: null,
    };
    // Without a sound or vibration of its own, a notice is silenced whole.
    const heard = sound || vibration ? (tone ?? (buzz ? 'vibrates' : 'silent')) : 'silent';
    this.standing.set(id, this.time);
    this.shown.push({ id, due: at, at: this.time, heard });
  }

  /** Each call takes a moment. */
  private async call(does: () => void) {
    this.calls += 1;
    this.goTo(this.time + 10);
    if (this.refuses()) throw new Error('refused');
    does();
  }
}
