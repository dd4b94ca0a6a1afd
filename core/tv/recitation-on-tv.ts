import type { TimersPort } from '@/core/player/ports';
import { LanLink, type OpenSocket } from './lan-link';
import type { HifzEar, TvState } from './messages';
import type { TvPairing } from './pairing';

/** Whether a TV is connected and can show a recitation. A TV that doesn't list its abilities may try. */
const hifzEarHere = (link: Pick<LanLink, 'open'> | null, state: TvState | null): boolean =>
  link?.open === true &&
  state !== null &&
  (!Array.isArray(state.capabilities) || state.capabilities.includes('hifz-ear'));

/** The preferred TV if it is here, else the one of those here that was paired last. */
function hifzEarTarget(
  pairings: readonly TvPairing[],
  isHere: (tv: string) => boolean,
  preferred: string | null = null,
): TvPairing | null {
  const here = pairings.filter(({ tv }) => isHere(tv));
  const later = (a: TvPairing, b: TvPairing) => (b.pairedAt > a.pairedAt ? b : a);
  return here.find(({ tv }) => tv === preferred) ?? (here.length > 0 ? here.reduce(later) : null);
}

type Ports = {
  openSocket: OpenSocket;
  timers: TimersPort;
  now: () => number;
  /** Called when `target` may return another TV, or none. */
  onTargetChange: () => void;
};

const SEND_GAP_MS = 1200;
const RETRY_MS = 10_000;

/** Shows a running recitation check on a TV at home. Progress that no TV can show is dropped: only the latest counts. */
export class RecitationOnTv {
  private readonly connections = new Map<string, { link: LanLink; state: TvState | null }>();
  private pairings: readonly TvPairing[] = [];
  private retryTimer: number | null = null;
  private pending: { ear: HifzEar | null } | null = null;
  private sendTimer: number | null = null;
  private sentAt = Number.NEGATIVE_INFINITY;
  private lastKey = '';
  private isShown = false;

  constructor(
    private readonly ports: Ports,
    private readonly preferred: string | null = null,
  ) {}

  /** Connects to these TVs, and closes the links to all others. */
  follow(pairings: readonly TvPairing[]) {
    this.pairings = pairings;
    for (const [tv, { link }] of this.connections) {
      if (pairings.includes(link.pairing)) continue;
      link.close();
      this.connections.delete(tv);
    }
    for (const pairing of pairings) if (!this.connections.has(pairing.tv)) this.addTv(pairing);
    this.connect();
  }

  /** Stops trying to connect. Open links stay open. */
  stopLooking = () => {
    if (this.retryTimer !== null) this.ports.timers.clear(this.retryTimer);
    this.retryTimer = null;
  };

  target = () =>
    hifzEarTarget(
      this.pairings,
      (tv) => {
        const { link = null, state = null } = this.connections.get(tv) ?? {};
        return hifzEarHere(link, state);
      },
      this.preferred,
    );

  /** Sends a new ayah, its mark and the end at once, other progress every 1.2 seconds. Null ends the recitation. */
  send(ear: HifzEar | null) {
    this.pending = { ear };
    const key = ear ? [ear.ayah, ear.last?.ayah, ear.last?.mark, ear.ended].join(':') : 'end';
    const wait = this.sentAt + SEND_GAP_MS - this.ports.now();
    if (key !== this.lastKey || wait <= 0) this.flush();
    else this.sendTimer ??= this.ports.timers.set(() => this.flush(), wait);
    this.lastKey = key;
    this.isShown = ear !== null && !ear.ended;
  }

  /** Closes all links, after ending the recitation on the TV. */
  close = () => {
    if (this.isShown) this.send(null);
    this.stopLooking();
    if (this.sendTimer !== null) this.ports.timers.clear(this.sendTimer);
    this.sendTimer = null;
    for (const { link } of this.connections.values()) link.close();
    this.connections.clear();
  };

  private flush() {
    if (this.sendTimer !== null) this.ports.timers.clear(this.sendTimer);
    this.sendTimer = null;
    const { pending } = this;
    if (!pending) return;
    this.pending = null;
    this.sentAt = this.ports.now();
    void this.connections.get(this.target()?.tv ?? '')?.link.send({ type: 'hifz', ...pending });
  }

  private connect() {
    this.stopLooking();
    for (const { link } of this.connections.values()) link.connect();
    this.retryTimer = this.ports.timers.set(() => this.connect(), RETRY_MS);
  }

  private addTv(pairing: TvPairing) {
    const setState = (state: TvState | null) => {
      connection.state = state;
      this.ports.onTargetChange();
    };
    const link: LanLink = new LanLink(pairing, {
      ...this.ports,
      onMessage: (message) => message.type === 'state' && setState(message.state),
      onConnectionChange: () => setState(link.open ? connection.state : null),
    });
    const connection: { link: LanLink; state: TvState | null } = { link, state: null };
    this.connections.set(pairing.tv, connection);
  }
}
