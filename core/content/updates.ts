import { HOUR_MS } from '@/core/numbers';
import { Subscribers } from '@/core/subscribers';
import type { ReleaseRecord } from './release';

/** Why an update failed: the package has another signer, another digest, or anything else. */
type UpdateFailure = 'signer' | 'verify' | 'failed';

export type UpdateState = {
  status:
    | 'idle'
    | 'checking'
    | 'upToDate'
    | 'offline'
    | 'available'
    | 'downloading'
    | 'ready'
    | 'installing'
    | 'error';
  release: ReleaseRecord | null;
  /** Downloaded bytes. */
  received: number;
  checkedAt: number | null;
  error?: UpdateFailure;
};

export type UpdatePorts = {
  /** The version code of the running app. */
  installed: number;
  /** Null if there is no valid release. */
  latest(): Promise<ReleaseRecord | null>;
  isDownloaded(release: ReleaseRecord): boolean;
  /** "again" if another try can resume. */
  download(
    release: ReleaseRecord,
    notify: (received: number) => void,
  ): Promise<'done' | 'again' | UpdateFailure>;
  /** Checks the downloaded package, and deletes it if it is wrong. The digest of a fresh one was checked already. */
  inspect(release: ReleaseRecord, isFresh: boolean): Promise<UpdateFailure | null>;
  /** Opens the phone's installer. Resolves when the user is back. */
  install(): Promise<void>;
  removeDownloads(): void;
  wait(ms: number): Promise<void>;
  now(): number;
  log(event: string, detail: object): void;
};

const CHECK_EVERY_MS = 6 * HOUR_MS;
const WAITS_MS = [1500, 3000, 5000, 8000, 12_000];

/** Updates an app that was installed without a store. */
export class AppUpdates {
  private state: UpdateState = { status: 'idle', release: null, received: 0, checkedAt: null };
  private busy = false;
  private readonly subscribers = new Subscribers();

  constructor(private readonly ports: UpdatePorts) {}

  read = () => this.state;

  subscribe = this.subscribers.add;

  /** Checks for a release, unless it did so within the last hours. */
  async checkIfDue() {
    const { checkedAt } = this.state;
    if (checkedAt === null || Math.abs(this.ports.now() - checkedAt) >= CHECK_EVERY_MS) await this.check();
  }

  async check() {
    if (this.busy) return;
    this.busy = true;
    const found = this.state.status === 'available' || this.state.status === 'ready';
    if (!found) this.set({ status: 'checking' });
    const release = await this.ports.latest();
    this.busy = false;
    const checkedAt = this.ports.now();
    if (!release) return this.set(found ? { checkedAt } : { status: 'offline', checkedAt });
    if (!this.isNewer(release)) {
      this.ports.removeDownloads();
      return this.set({ status: 'upToDate', release, received: 0, checkedAt });
    }
    const downloaded = this.ports.isDownloaded(release);
    this.ports.log('update-available', { version: release.version, downloaded });
    const status = downloaded ? 'ready' : 'available';
    this.set({ status, release, received: downloaded ? release.bytes : 0, checkedAt, error: undefined });
  }

  /** Handles a tap on the row: installs the release that was found, or checks again. */
  onTap() {
    const found = ['available', 'ready', 'error'].includes(this.state.status);
    return found ? this.install() : this.check();
  }

  /** Downloads the package if needed, and opens the installer. */
  async install() {
    const { release } = this.state;
    if (this.busy || !release || !this.isNewer(release)) return;
    this.busy = true;
    const isFresh = !this.ports.isDownloaded(release);
    const error = (isFresh ? await this.bring(release) : null) ?? (await this.inspect(release, isFresh));
    this.busy = false;
    if (error) {
      this.ports.log('update-failed', { version: release.version, error });
      return this.set({ status: 'error', received: 0, error });
    }
    try {
      await this.ports.install();
    } catch (reason) {
      this.ports.log('update-install-error', { error: String(reason) });
    }
    if (this.state.status === 'installing') this.set({ status: 'ready' });
  }

  /** Checks a package from an earlier run again before it is installed. */
  private inspect(release: ReleaseRecord, isFresh: boolean) {
    this.set({ status: 'installing', received: release.bytes });
    return this.ports.inspect(release, isFresh);
  }

  private async bring(release: ReleaseRecord): Promise<UpdateFailure | null> {
    this.set({ status: 'downloading', received: 0, error: undefined });
    for (const wait of [...WAITS_MS, null]) {
      const end = await this.ports.download(release, (received) => this.set({ received }));
      if (end === 'done') return null;
      if (end !== 'again') return end;
      if (wait) await this.ports.wait(wait);
    }
    return 'failed';
  }

  private isNewer = ({ versionCode }: ReleaseRecord) => versionCode > this.ports.installed;

  private set(news: Partial<UpdateState>) {
    this.state = { ...this.state, ...news };
    this.subscribers.notify();
  }
}
