import type { Device } from './device';

export type Permission = 'notices' | 'location' | 'microphone' | 'camera';

/** How long the app is in the background if Android has nothing to ask. */
const MOMENT_MS = 300;

/**
 * What the user lets the app do (`PermissionsService.kt` of expo-modules-core, by which all of Expo's libraries ask).
 * Android shows its question in front of the app, which is in the background until the user has answered, and for a
 * moment also if there is nothing to ask. After two refusals it shows no question any more.
 */
export class Permissions {
  private readonly given: Set<Permission>;
  /** What the app has asked for, also where Android had nothing to ask. */
  readonly asked: Permission[] = [];
  private readonly refused = new Map<Permission, number>();
  private question: { about: Permission; close: () => void } | null = null;
  /** A second question waits for the first. */
  private last: Promise<void> = Promise.resolve();

  constructor(
    private readonly device: Device,
    given: readonly Permission[],
  ) {
    this.given = new Set(given);
  }

  /** Allows it in the phone's settings. */
  give = (permission: Permission) => void this.given.add(permission);
  has = (permission: Permission) => this.given.has(permission);

  read = async (permission: Permission) => {
    const granted = this.has(permission);
    const status = granted ? 'granted' : this.asked.includes(permission) ? 'denied' : 'undetermined';
    return { status, granted, canAskAgain: granted || !this.isBlocked(permission), expires: 'never' };
  };

  ask = async (permission: Permission) => {
    this.asked.push(permission);
    this.last = this.last.then(() => this.show(permission));
    await this.last;
    return this.read(permission);
  };

  /** Answers the question that Android shows. False if it shows none about this. */
  answer(permission: Permission, isAllowed: boolean) {
    const { question } = this;
    if (question?.about !== permission) return false;
    if (isAllowed) this.given.add(permission);
    else this.refused.set(permission, (this.refused.get(permission) ?? 0) + 1);
    question.close();
    return true;
  }

  private isBlocked = (permission: Permission) => (this.refused.get(permission) ?? 0) > 1;

  private async show(about: Permission) {
    const { device } = this;
    const hasNothingToAsk = this.has(about) || this.isBlocked(about);
    device.leave();
    await new Promise<void>((close) => {
      if (hasNothingToAsk) device.clock.after(MOMENT_MS, close);
      else this.question = { about, close };
    });
    this.question = null;
    device.come();
  }
}
