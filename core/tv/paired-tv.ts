import { LanLink, type OpenSocket, type SendResult } from './lan-link';
import type { Mailbox, MailboxReply } from './mailbox';
import {
  COMMAND_TTL_MS,
  commandWaits,
  mailboxTtl,
  type RemoteMessage,
  type TvState,
  tvTakesCommand,
} from './messages';
import { isHomeAddress, type TvPairing } from './pairing';
import { type PatchPart, PatchQueue } from './patch-queue';
import {
  type SentChange,
  type SentDetails,
  type SentOutcome,
  settleSent,
  withOutcome,
  withSent,
} from './sent-changes';
import { NO_CONTACT, seenOnPhoneClock, type TvStatus, tvTakesNow, tvTone } from './status';
import { type Clock, waitUntil } from './wait-until';
import { WatchedLink } from './watched-link';

export type TvPorts = Clock & {
  openSocket: OpenSocket;
  mailbox: Mailbox;
  /** Called when something has changed that screens show. */
  notify: () => void;
};

type Ports = TvPorts & {
  /** Null once the TV is unpaired. */
  pairing: () => TvPairing | null;
  saveAddress: (ip: string) => void;
};

const SETTLE_MS = 3000;
const REACH_LAN_GRACE_MS = 1500;
const REACH_MS = 4000;
const WAKING_MS = 25_000;
const CALL_AGAIN_MS = 2000;

/** One paired TV: its status, and sending to it over the home network or, if that fails, through the mailbox. */
export class PairedTv {
  private status: TvStatus = NO_CONTACT;
  private patches = new PatchQueue(this);
  private readonly link: WatchedLink;
  /** Whether Velmo has answered over the open link. The TV itself opens it, also with another app on its screen. */
  private hasAnswered = false;
  /** When the mailbox last answered. */
  private answeredAt = 0;

  constructor(private readonly ports: Ports) {
    this.link = new WatchedLink({
      timers: ports.timers,
      createLink: () => this.createLink(),
      onPoll: () => {
        if (!this.hasAnswered) this.askForState(); // Velmo may have been opened on the TV
        void this.readMailbox();
      },
    });
  }

  view(): TvStatus {
    const { state } = this.status;
    const settings = state && this.patches.preview(state);
    return !settings || settings === state.settings
      ? this.status
      : { ...this.status, state: { ...state, settings } };
  }

  watch(): () => void {
    const unwatch = this.link.watch();
    void this.readMailbox();
    return unwatch;
  }

  async reach() {
    const unwatch = this.watch();
    const start = this.ports.now();
    const isMailboxEnough = () => this.answeredAt >= start && this.ports.now() - start >= REACH_LAN_GRACE_MS;
    await waitUntil(() => !this.ports.pairing() || this.isAtHome || isMailboxEnough(), REACH_MS, this.ports);
    unwatch();
  }

  async answersAtHome(): Promise<boolean> {
    this.reconnectIfSilent(this.ports.now()); // the link may still be open from before the TV went to sleep
    const isOn = () => this.status.via === 'lan';
    for (let left = WAKING_MS; left > 0 && !isOn() && this.ports.pairing(); left -= CALL_AGAIN_MS) {
      this.refresh();
      await waitUntil(isOn, Math.min(left, CALL_AGAIN_MS), this.ports);
    }
    return isOn();
  }

  refresh() {
    if (this.isAtHome) return this.askForState();
    this.link.connect();
    void this.readMailbox();
  }

  async send(message: RemoteMessage, details: SentDetails = {}): Promise<SendResult> {
    const { status } = this;
    const pairing = this.ports.pairing();
    if (!pairing) return { ok: false, error: 'unknown-pairing' };
    if (status.forgotten) return { ok: false, error: 'forgotten' };
    if (!tvTakesCommand(status.state, message)) return { ok: false, error: 'unknown' };
    const at = this.ports.now();
    const tone = tvTone(status, new Date(at));
    const waits = commandWaits(message);
    const record = (id: string, until: number, outcome: SentOutcome) => {
      if (message.type === 'hello') return;
      const change = { what: '', ...details, id, waits, at, until, ...outcome };
      this.setStatus(({ sent }) => ({ sent: withSent(sent, change) }));
    };

    const answer = await this.link.send(message);
    if (answer && !isUnanswered(answer)) {
      const outcome = answer.ok
        ? { status: 'done' as const }
        : { status: 'failed' as const, error: answer.error };
      record(answer.id ?? `lan-${at}`, at, outcome);
      return answer;
    }
    if (answer) this.reconnectIfSilent(at);

    if (!waits && !tvTakesNow(tone)) return { ok: false, error: 'tv-off' };
    // The message may have reached the TV over the link: under the same id, the TV acts on it only once.
    const result = await this.ports.mailbox.send(pairing, message, answer?.id);
    if (result.ok) {
      record(result.id ?? `mb-${at}`, at + mailboxTtl(message), { status: 'waiting' });
      this.setStatus(({ waiting }) => ({ waiting: waiting + 1 }));
    } else if (result.error === 'forgotten') this.setStatus(() => ({ forgotten: true }));
    return result;
  }

  patch(part: PatchPart): Promise<SendResult> {
    return this.patches.add(part);
  }

  async cancel(id: string, part: number): Promise<boolean> {
    const isCancelled = await this.patches.cancel(id, part);
    if (!isCancelled) await this.readMailbox();
    return isCancelled;
  }

  /** Forgets what was known of the TV, and connects with its new pairing. */
  reset() {
    this.status = NO_CONTACT;
    this.patches = new PatchQueue(this);
    this.link.replace();
  }

  close() {
    this.link.close();
  }

  // What the patch queue needs of its TV

  get state() {
    return this.status.state;
  }

  get isAtHome() {
    return this.link.isOpen;
  }

  notify = () => this.ports.notify();

  askForState() {
    void this.link.send({ type: 'hello' });
  }

  async cancelMessage(id: string): Promise<boolean> {
    const pairing = this.ports.pairing();
    return pairing !== null && this.ports.mailbox.cancel(pairing, id);
  }

  setOutcome(id: string, outcome: SentOutcome) {
    const cancelled = outcome.status === 'cancelled' ? 1 : 0;
    this.setStatus(({ sent, waiting }) => ({
      sent: withOutcome(sent, id, outcome),
      waiting: Math.max(0, waiting - cancelled),
    }));
  }

  waitForChange(revision: string): Promise<void> {
    return waitUntil(() => this.state?.revision !== revision, SETTLE_MS, this.ports);
  }

  private get answersOverLink() {
    return this.isAtHome && this.hasAnswered;
  }

  private createLink(): LanLink {
    const pairing = this.ports.pairing() as TvPairing;
    return new LanLink(pairing, {
      ...this.ports,
      onMessage: (message) => {
        if (message.type !== 'state') return;
        const { state } = message;
        this.hasAnswered = true;
        const lanAt = new Date(this.ports.now()).toISOString();
        this.setStatus(() => ({ state, via: 'lan', lanAt, forgotten: false }));
        this.learnAddress(state);
      },
      onConnectionChange: () => {
        this.hasAnswered = false;
        this.setStatus(() => ({ via: this.isAtHome ? 'lan' : 'mailbox' }));
      },
    });
  }

  /** Reconnects a TV that hasn't answered since: its socket stays open when it loses power or the phone leaves home. */
  private reconnectIfSilent(since: number) {
    if (!this.isAtHome || Date.parse(this.status.lanAt ?? '') >= since) return;
    this.link.reopen();
    this.setStatus(() => ({ via: 'mailbox' }));
    void this.readMailbox();
  }

  private async readMailbox() {
    const pairing = this.ports.pairing();
    const { sent, waiting } = this.status;
    // While Velmo answers at home, the mailbox only adds the outcomes of the messages that were left in it.
    const isUsed = waiting > 0 || sent.some(({ status }) => status === 'waiting' || status === 'taken');
    if (!pairing || (this.answersOverLink && !isUsed)) return;
    const reply = await this.ports.mailbox.state(pairing);
    if (this.ports.pairing()?.secret !== pairing.secret) return; // unpaired or paired again meanwhile
    this.answeredAt = this.ports.now();
    if (reply && !('error' in reply)) return this.takeReply(reply, sent);
    const error = reply?.error;
    this.setStatus(() => ({
      offline: error === 'offline',
      ...(error === 'forgotten' && { forgotten: true }),
    }));
  }

  /** `sentBefore` had been sent when the mailbox was asked: its reply doesn't cover later messages. */
  private takeReply(reply: Exclude<MailboxReply, { error: string }>, sentBefore: readonly SentChange[]) {
    const now = this.ports.now();
    const seenAt = seenOnPhoneClock(reply.seenAt, reply.now ?? '', now);
    const { lanAt, sent, state: latest } = this.status;
    // The TV may have sent a newer state over the link since it left this one in the mailbox.
    const isOld = seenAt !== null && lanAt !== null && seenAt < lanAt;
    const reading = isOld ? { ...reply, state: null, revision: latest?.revision ?? null } : reply;
    const isCovered = ({ id }: { id: string }) => sentBefore.some((change) => change.id === id);
    const settled = [
      ...settleSent(sent.filter(isCovered), reading, now),
      ...sent.filter((change) => !isCovered(change)),
    ];
    this.patches.settle(settled, reading, isCovered);
    const { state, waiting, queue } = reading;
    this.setStatus(() => ({
      seenAt,
      waiting,
      otherCommands: (queue ?? []).filter(
        ({ id, ttl }) => Number(ttl) <= COMMAND_TTL_MS && !sent.some((change) => change.id === id),
      ).length,
      offline: false,
      forgotten: false,
      sent: settled,
      ...(state && !this.isAtHome && { state, via: 'mailbox' }),
      ...(state && this.isAtHome && !this.hasAnswered && { state: whileClosed(state) }),
    }));
    if (state) this.learnAddress(state);
    // Over the link the TV sends its state only as an answer, not when a message from its mailbox has changed it.
    if (state && state.revision !== latest?.revision) this.askForState();
  }

  /** Saves the TV's new address, if it is one of a home network. */
  private learnAddress({ net }: TvState) {
    const ip = net?.ip ?? '';
    const pairing = this.ports.pairing();
    if (!pairing || pairing.ip === ip || !isHomeAddress(ip)) return;
    this.ports.saveAddress(ip);
    if (!this.answersOverLink) this.link.replace();
  }

  private setStatus(change: (status: TvStatus) => Partial<TvStatus>) {
    this.status = { ...this.status, ...change(this.status) };
    this.ports.notify();
  }
}

/** The state that a TV left in the mailbox, while it is on without Velmo. */
const whileClosed = (state: TvState): TvState => ({
  ...state,
  visible: false,
  quran: undefined,
  adhan: null,
});

/** Whether the TV may not have received a message. */
const isUnanswered = (result: SendResult) =>
  !result.ok && (result.error === 'closed' || result.error === 'timeout');
