import { truncateTrimmed } from '@/core/text/truncate';
import type { SendResult } from './lan-link';
import type { RemoteMessage } from './messages';
import { PairedTv, type TvPorts } from './paired-tv';
import { NAME_MAX, type TvPairing } from './pairing';
import type { PatchPart } from './patch-queue';
import type { SentDetails } from './sent-changes';
import type { TvView } from './status';

type RegistryPorts = TvPorts & {
  /** `read` returns at once what is being saved; `save` resolves to false if that failed. */
  pairings: { read: () => readonly TvPairing[]; save: (next: readonly TvPairing[]) => Promise<boolean> };
};

/** The paired TVs. Screens read and control them through this registry; `tv` is a TV's identifier. */
export class TvRegistry {
  private readonly tvs = new Map<string, PairedTv>();

  constructor(private readonly ports: RegistryPorts) {}

  pairings = () => this.ports.pairings.read();

  pairingOf = (tv: string) => this.pairings().find((pairing) => pairing.tv === tv) ?? null;

  /** Adds a pairing, or replaces the TV's earlier one. False if it couldn't be saved: then all is as before. */
  add = async (pairing: TvPairing): Promise<boolean> => {
    const { tv } = pairing;
    const before = this.pairingOf(tv);
    const saving = this.save([...this.pairings().filter((each) => each.tv !== tv), pairing]);
    this.tvs.get(tv)?.reset();
    if (await saving) return true;
    await (before ? this.change(tv, () => before) : this.remove(tv));
    return false;
  };

  remove = (tv: string): Promise<boolean> => {
    const saving = this.save(this.pairings().filter((pairing) => pairing.tv !== tv));
    this.tvs.get(tv)?.close();
    this.tvs.delete(tv);
    this.ports.notify();
    return saving;
  };

  rename = (tv: string, name: string): Promise<boolean> => {
    const next = truncateTrimmed(name, NAME_MAX);
    return this.change(tv, (pairing) => ({ ...pairing, name: next || pairing.name }));
  };

  /** What is known of a TV, with settings changes that are still on their way. Null if it isn't paired. */
  view = (tv: string): TvView | null => {
    const pairing = this.pairingOf(tv);
    const status = this.find(tv)?.view();
    return pairing && status ? { pairing, ...status } : null;
  };

  /** Keeps a TV's status up to date until the returned function is called. */
  watch = (tv: string): (() => void) => this.find(tv)?.watch() ?? (() => {});

  /** Resolves once a TV can be sent something, after 4 seconds at most. */
  reach = async (tv: string) => this.find(tv)?.reach();

  /** Calls a TV that was asked to turn on. False if it doesn't answer over the home network within 25 seconds. */
  answersAtHome = async (tv: string): Promise<boolean> => this.find(tv)?.answersAtHome() ?? false;

  refresh = (tv: string) => this.find(tv)?.refresh();

  send = async (tv: string, message: RemoteMessage, details?: SentDetails): Promise<SendResult> =>
    this.find(tv)?.send(message, details) ?? { ok: false, error: 'unknown-pairing' };

  /** Changes a TV's settings. `what` names the change for the user. */
  patch = async (tv: string, change: PatchPart['change'], what = ''): Promise<SendResult> =>
    this.find(tv)?.patch({ what, change }) ?? { ok: false, error: 'no-state' };

  /** Cancels a change that waits in the mailbox. `part` is its index among the changes that wait under this id. */
  cancel = async (tv: string, id: string, part = 0): Promise<boolean> =>
    this.find(tv)?.cancel(id, part) ?? false;

  private find(tv: string): PairedTv | null {
    if (!this.pairingOf(tv)) return null;
    const existing = this.tvs.get(tv);
    if (existing) return existing;
    const created = new PairedTv({
      ...this.ports,
      pairing: () => this.pairingOf(tv),
      saveAddress: (ip) => void this.change(tv, (pairing) => ({ ...pairing, ip })),
    });
    this.tvs.set(tv, created);
    return created;
  }

  private change = (tv: string, change: (pairing: TvPairing) => TvPairing) =>
    this.save(this.pairings().map((pairing) => (pairing.tv === tv ? change(pairing) : pairing)));

  private async save(next: readonly TvPairing[]) {
    const saved = await this.ports.pairings.save(next);
    this.ports.notify();
    return saved;
  }
}
