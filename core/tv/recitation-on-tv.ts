import type { TimersPort } from '@/core/player/ports';
import { LanLink, type OpenSocket } from './lan-link';
import type { HifzEar, TvState } from './messages';
import type { TvPairing } from './pairing';

/** Whether a TV is there at home and can show a recitation. One that doesn't say what it can may try. */
const hifzEarHere = (link: Pick<LanLink, 'open'> | null, state: TvState | null): boolean =>
  link?.open === true &&
  state !== null &&
  (!Array.isArray(state.capabilities) || state.capabilities.includes('hifz-ear'));

/** The TV to show it on: the wanted one if it is there, else the one that was paired last. */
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
  /** Another TV, or none, is the one to show it. */
  onTargetChange: () => void;
};

const SEND_GAP_MS = 1200;
const RETRY_MS = 10_000;

/** Shows a recitation on one of the home's TVs while it goes on. Only the newest state matters: none waits for a TV. */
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

  /** Keeps in touch with these TVs and no others. */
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

  /** Looks for no TV any more; those in touch stay so. */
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

  /** What a viewer waits for goes out at once, all else now and then. Null: nobody recites. */
  send(ear: HifzEar | null) {
    this.pending = { ear };
    const key = ear ? [ear.ayah, ear.last?.ayah, ear.last?.mark, ear.ended].join(':') : 'end';
    const wait = this.sentAt + SEND_GAP_MS - this.ports.now();
    if (key !== this.lastKey || wait <= 0) this.flush();
    else this.sendTimer ??= this.ports.timers.set(() => this.flush(), wait);
    this.lastKey = key;
    this.isShown = ear !== null && !ear.ended;
  }

  /** No TV goes on showing a recitation whose screen is gone. */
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
    const notify = (state: TvState | null) => {
      met.state = state;
      this.ports.onTargetChange();
    };
    const link: LanLink = new LanLink(pairing, {
      ...this.ports,
      onMessage: (saying) => saying.type === 'state' && notify(saying.state),
      onConnectionChange: () => notify(link.open ? met.state : null),
    });
    const met: { link: LanLink; state: TvState | null } = { link, state: null };
    this.connections.set(pairing.tv, met);
  }
}
