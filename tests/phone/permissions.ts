import type { Device } from './device';

export type Permission = 'notices' | 'location' | 'microphone' | 'camera';

/** What the user lets the app do, and the questions in which they say so. */
export class Permissions {
  private readonly given = new Set<Permission>(['notices', 'microphone']);

  constructor(private readonly device: Device) {}

  give = (permission: Permission) => void this.given.add(permission);
  take = (permission: Permission) => void this.given.delete(permission);
  has = (permission: Permission) => this.given.has(permission);

  read = async (permission: Permission) => {
    const granted = this.has(permission);
    return { status: granted ? 'granted' : 'denied', granted, canAskAgain: true, expires: 'never' };
  };

  /** Android shows its question in front of the app, which is in the background meanwhile. */
  ask = async (permission: Permission) => {
    this.device.leave();
    this.device.come();
    return this.read(permission);
  };
}
