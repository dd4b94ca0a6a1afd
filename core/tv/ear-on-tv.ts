import type { TimersPort } from '@/core/player/ports';
import { LanLink, type OpenSocket } from './link';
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
  changed: () => void;
};

const GAP_MS = 1200;
const RETRY_MS = 10_000;

/** Shows a recitation on one of the home's TVs while it goes on. Only the newest state matters: none waits for a TV. */
export class EarOnTv {
  private readonly known = new Map<string, { link: LanLink; state: TvState | null }>();
  private pairings: readonly TvPairing[] = [];
  private retry: number | null = null;
  private pending: { ear: HifzEar | null } | null = null;
  private due: number | null = null;
  private sentAt = Number.NEGATIVE_INFINITY;
  private key = '';
  private running = false;

  constructor(
    private readonly ports: Ports,
    private readonly preferred: string | null = null,
  ) {}

  /** Keeps in touch with these TVs and no others. */
  follow(pairings: readonly TvPairing[]) {
    this.pairings = pairings;
    for (const [tv, { link }] of this.known) {
      if (pairings.includes(link.pairing)) continue;
      link.close();
      this.known.delete(tv);
    }
    for (const pairing of pairings) if (!this.known.has(pairing.tv)) this.meet(pairing);
    this.connect();
  }

  /** Looks for no TV any more; those in touch stay so. */
  rest = () => {
    if (this.retry !== null) this.ports.timers.clear(this.retry);
    this.retry = null;
  };

  target = () =>
    hifzEarTarget(
      this.pairings,
      (tv) => {
        const { link = null, state = null } = this.known.get(tv) ?? {};
        return hifzEarHere(link, state);
      },
      this.preferred,
    );

  /** What a viewer waits for goes out at once, all else now and then. Null: nobody recites. */
  send(ear: HifzEar | null) {
    this.pending = { ear };
    const key = ear ? [ear.ayah, ear.last?.ayah, ear.last?.mark, ear.ended].join(':') : 'end';
    const wait = this.sentAt + GAP_MS - this.ports.now();
    if (key !== this.key || wait <= 0) this.flush();
    else this.due ??= this.ports.timers.set(() => this.flush(), wait);
    this.key = key;
    this.running = ear !== null && !ear.ended;
  }

  /** No TV goes on showing a recitation whose screen is gone. */
  close = () => {
    if (this.running) this.send(null);
    this.rest();
    if (this.due !== null) this.ports.timers.clear(this.due);
    this.due = null;
    for (const { link } of this.known.values()) link.close();
    this.known.clear();
  };

  private flush() {
    if (this.due !== null) this.ports.timers.clear(this.due);
    this.due = null;
    const { pending } = this;
    if (!pending) return;
    this.pending = null;
    this.sentAt = this.ports.now();
    void this.known.get(this.target()?.tv ?? '')?.link.send({ type: 'hifz', ...pending });
  }

  private connect() {
    this.rest();
    for (const { link } of this.known.values()) link.connect();
    this.retry = this.ports.timers.set(() => this.connect(), RETRY_MS);
  }

  private meet(pairing: TvPairing) {
    const notify = (state: TvState | null) => {
      met.state = state;
      this.ports.changed();
    };
    const link: LanLink = new LanLink(pairing, {
      ...this.ports,
      heard: (saying) => saying.type === 'state' && notify(saying.state),
      changed: () => notify(link.open ? met.state : null),
    });
    const met: { link: LanLink; state: TvState | null } = { link, state: null };
    this.known.set(pairing.tv, met);
  }
}
