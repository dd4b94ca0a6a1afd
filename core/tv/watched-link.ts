import type { TimersPort } from '@/core/player/ports';
import type { LanLink, SendResult } from './lan-link';
import type { RemoteMessage } from './messages';

type Ports = {
  timers: TimersPort;
  /** Makes a link with the TV's current address and secret. */
  createLink: () => LanLink;
  /** Called every 15 seconds while the TV is watched. */
  onPoll: () => void;
};

const POLL_MS = 15_000;
const RELEASE_DELAY_MS = 60_000;

/** The link to a TV at home: open while a screen watches the TV, and a minute longer. */
export class WatchedLink {
  private link: LanLink | null = null;
  private watchers = 0;
  private pollTimer: number | null = null;
  private releaseTimer: number | null = null;

  constructor(private readonly ports: Ports) {}

  get isOpen() {
    return this.link?.open === true;
  }

  /** Opens the link, and keeps it open until the returned function is called. */
  watch(): () => void {
    this.watchers += 1;
    this.clear('releaseTimer');
    this.link ??= this.ports.createLink();
    this.link.connect();
    if (this.pollTimer === null) this.poll();
    let hasEnded = false;
    return () => {
      if (hasEnded) return;
      hasEnded = true;
      this.watchers -= 1;
      if (this.watchers > 0 || !this.link) return;
      this.releaseTimer = this.ports.timers.set(() => this.close(), RELEASE_DELAY_MS);
    };
  }

  /** Does nothing while the link is open, or nobody watches the TV. */
  connect() {
    this.link?.connect();
  }

  /** Null while the link isn't open. */
  async send(message: RemoteMessage): Promise<SendResult | null> {
    return this.link?.open ? this.link.send(message) : null;
  }

  /** Reconnects the same link, so that late results of earlier messages still count. */
  reopen() {
    this.link?.close();
    this.link?.connect();
  }

  /** Makes a new link, after the TV's address or secret has changed. */
  replace() {
    if (!this.link) return;
    this.link.close();
    this.link = this.ports.createLink();
    this.link.connect();
  }

  close() {
    this.clear('pollTimer');
    this.clear('releaseTimer');
    this.link?.close();
    this.link = null;
  }

  private poll() {
    this.pollTimer = this.ports.timers.set(() => {
      this.connect();
      this.ports.onPoll();
      this.poll();
    }, POLL_MS);
  }

  private clear(timer: 'pollTimer' | 'releaseTimer') {
    if (this[timer] !== null) this.ports.timers.clear(this[timer]);
    this[timer] = null;
  }
}
