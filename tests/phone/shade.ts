import type { Device } from './device';
import type { Permissions } from './permissions';

export type Channel = { sound: string | null; enableVibrate: boolean; importance: number };
/** Notices of channels below it are silent, as Expo's libraries count. */
const AUDIBLE_IMPORTANCE = 5;
export type Standing = {
  title: string;
  body: string;
  /** When it was shown. */
  at: number;
  data: Record<string, unknown>;
  /** Decides which buttons it has. */
  category?: string;
  /** Whether it has a running clock, and is thus of another library than the adhans. */
  isCountdown?: boolean;
};

/** While so many of an app's notices stand, Android shows no other one, and tells nobody (`NotificationManagerService`). */
const MOST_STANDING = 25;
/** How long Android takes to turn other sounds down before a notice sounds. */
const SOUNDS_AFTER_MS = 500;

/** For notices whose channel doesn't exist (`BaseNotificationBuilder.kt`). */
const FALLBACK: Channel = { sound: 'default', enableVibrate: true, importance: 6 };

/** The phone's list of notices, where those of all libraries stand until somebody removes them. */
export class Shade {
  readonly standing = new Map<string, Standing>();
  readonly channels = new Map<string, Channel>();
  /** What the user has heard or felt, and when, such as "20:34 adhan_standard.mp3". */
  readonly heard: string[] = [];
  /** Called when a notice begins to sound. */
  whenHeard = () => {};

  constructor(
    private readonly device: Device,
    private readonly permissions: Permissions,
  ) {}

  /** What a channel sounds like can't be changed after it was made. */
  addChannel = (id: string, channel: Channel) => {
    if (!this.channels.has(id)) this.channels.set(id, channel);
  };

  show(id: string, notice: Omit<Standing, 'at'>, channelId: string, isSilent: boolean) {
    const { clock } = this.device;
    const others = this.standing.size - Number(this.standing.has(id));
    if (!this.permissions.has('notices') || others >= MOST_STANDING) return;
    this.standing.set(id, { ...notice, at: clock.now() });
    const { sound, enableVibrate, importance } = this.channels.get(channelId) ?? FALLBACK;
    const noise = sound ?? (enableVibrate && 'vibrates');
    if (!noise || isSilent || importance < AUDIBLE_IMPORTANCE) return;
    this.heard.push(`${this.device.clockTime()} ${noise}`);
    if (sound) clock.after(SOUNDS_AFTER_MS, () => this.whenHeard());
  }

  readonly controls = {
    channels: this.channels,
    standing: this.standing,
    heard: this.heard,
    /** The titles of the notices that stand on the phone, oldest first. */
    readNotices: () => [...this.standing.values()].map(({ title }) => title.replaceAll('\u00a0', ' ')),
  };
}
