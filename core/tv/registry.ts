import type { Settings } from '@/core/document/document';
import { cutTrimmed, type Fields } from '@/core/document/fields';
import type { TimersPort } from '@/core/player/ports';
import { LanLink, type OpenSocket, type SendResult } from './lan-link';
import type { Mailbox } from './mailbox';
import { commandWaits, mailboxTtl, type RemoteMessage, type TvState, tvTakesCommand } from './messages';
import { isHomeAddress, NAME_MAX, type TvPairing } from './pairing';
import { settingsAfterPatch } from './patches';
import { settingsRevision } from './seal';
import {
  changedPaths,
  type PatchPart,
  type PendingPatch,
  SENT_KEEP,
  type SentChange,
  settlePending,
  settleSent,
} from './sent-changes';
import { NO_CONTACT, seenOnPhoneClock, type TvStatus, tvTakesNow, tvTone } from './status';

export type TvView = { pairing: TvPairing } & TvStatus;

type RegistryPorts = {
  /** `read` gives at once what is being saved; `save` tells whether it was kept. */
  pairings: { read: () => readonly TvPairing[]; save: (next: readonly TvPairing[]) => Promise<boolean> };
  openSocket: OpenSocket;
  mailbox: Mailbox;
  timers: TimersPort;
  now: () => number;
  /** Something that screens show has changed. */
  notify: () => void;
};

type WatchedTv = { link: LanLink; watchers: number; pollTimer: number; releaseTimer: number | null };

type TvEntry = {
  status: TvStatus;
  /** While somebody watches it, and a minute longer. */
  watched: WatchedTv | null;
  pending: PendingPatch | null;
  queued: readonly PatchPart[];
  /** Patches of one TV go one after another. */
  lastPatch: Promise<unknown>;
  answeredAt: number;
};

const POLL_MS = 15_000;
const LINGER_MS = 60_000;
const SETTLE_MS = 3000;
const LOOK_MS = 60;
const REACH_LAN_GRACE_MS = 1500;
const REACH_MS = 4000;
const WAKING_MS = 25_000;
const CALL_AGAIN_MS = 2000;

/** The paired TVs: what is known of each, and the one way to speak with them. */
export class TvRegistry {
  private readonly entries = new Map<string, TvEntry>();

  constructor(private readonly ports: RegistryPorts) {}

  pairings = () => this.ports.pairings.read();

  pairingOf = (tv: string) => this.pairings().find((pairing) => pairing.tv === tv) ?? null;

  /** False when it couldn't be kept: then all is as before. Pairing again takes the place of the old pairing. */
  add = async (pairing: TvPairing): Promise<boolean> => {
    const { tv } = pairing;
    const before = this.pairingOf(tv);
    const watched = this.entries.get(tv)?.watched;
    this.entries.delete(tv);
    const saving = this.save([...this.pairings().filter((each) => each.tv !== tv), pairing]);
    if (watched) {
      this.entryOf(tv).watched = watched;
      this.reconnect(watched, pairing);
    }
    if (await saving) return true;
    await (before ? this.change(tv, () => before) : this.remove(tv));
    return false;
  };

  remove = (tv: string): Promise<boolean> => {
    this.forget(tv);
    return this.save(this.pairings().filter((pairing) => pairing.tv !== tv));
  };

  rename = (tv: string, name: string): Promise<boolean> => {
    const next = cutTrimmed(name, NAME_MAX);
    return this.change(tv, (pairing) => ({ ...pairing, name: next || pairing.name }));
  };

  /** What screens show: a change of settings is seen while it still travels. */
  view = (tv: string): TvView | null => {
    const pairing = this.pairingOf(tv);
    if (!pairing) return null;
    const { status, pending, queued } = this.entryOf(tv);
    const { state } = status;
    const base = state && pending?.base === state.revision ? pending.doc : state?.settings;
    if (!state || !base || (base === state.settings && queued.length === 0)) return { pairing, ...status };
    const settings = queued.reduce((now, { change }) => tryOr(() => change(copy(now)), now), base);
    return { pairing, ...status, state: { ...state, settings } };
  };

  /** Keeps in touch with a TV until the returned function is called. */
  watch = (tv: string): (() => void) => {
    const pairing = this.pairingOf(tv);
    if (!pairing) return () => {};
    const entry = this.entryOf(tv);
    const { timers } = this.ports;
    entry.watched ??= { link: this.link(pairing), watchers: 0, pollTimer: 0, releaseTimer: null };
    const { watched } = entry;
    watched.watchers += 1;
    if (watched.releaseTimer !== null) timers.clear(watched.releaseTimer);
    watched.releaseTimer = null;
    watched.link.connect();
    void this.readMailbox(tv);
    if (!watched.pollTimer) this.pollOn(tv, watched);
    let ended = false;
    return () => {
      if (ended) return;
      ended = true;
      watched.watchers -= 1;
      if (watched.watchers > 0 || watched.releaseTimer !== null) return;
      watched.releaseTimer = timers.set(() => this.release(tv, watched), LINGER_MS);
    };
  };

  /** Looks for a TV for a short while, before something is sent to it. */
  reach = async (tv: string) => {
    const leave = this.watch(tv);
    const since = this.ports.now();
    await this.waitUntil(() => {
      const { watched, answeredAt } = this.entryOf(tv);
      return (
        !this.pairingOf(tv) ||
        watched?.link.open === true ||
        (answeredAt >= since && this.ports.now() - since >= REACH_LAN_GRACE_MS)
      );
    }, REACH_MS);
    leave();
  };

  /** Calls a TV that was asked to turn on, until it answers at home or the time is over. */
  answersAtHome = async (tv: string): Promise<boolean> => {
    this.reconnectIfSilent(tv, this.ports.now()); // a line from before it went to sleep may still stand open
    const isOn = () => this.entryOf(tv).status.via === 'lan';
    for (let left = WAKING_MS; left > 0 && !isOn() && this.pairingOf(tv); left -= CALL_AGAIN_MS) {
      this.refresh(tv);
      await this.waitUntil(isOn, Math.min(left, CALL_AGAIN_MS));
    }
    return isOn();
  };

  refresh = (tv: string) => {
    const link = this.entryOf(tv).watched?.link;
    if (link?.open) void link.send({ type: 'hello' });
    else {
      link?.connect();
      void this.readMailbox(tv);
    }
  };

  send = async (
    tv: string,
    message: RemoteMessage,
    details: Pick<Partial<SentChange>, 'what' | 'parts' | 'paths' | 'revision'> = {},
  ): Promise<SendResult> => {
    const pairing = this.pairingOf(tv);
    if (!pairing) return { ok: false, error: 'unknown-pairing' };
    const { status, watched } = this.entryOf(tv);
    if (status.forgotten) return { ok: false, error: 'forgotten' };
    if (!tvTakesCommand(status.state, message)) return { ok: false, error: 'unknown' };
    const at = this.ports.now();
    const tone = tvTone(status, new Date(at));
    const record = (id: string, more: Pick<SentChange, 'status' | 'until' | 'error'>) => {
      if (message.type === 'hello') return;
      const change = { what: '', ...details, id, waits: commandWaits(message), at, ...more };
      this.setStatus(tv, ({ sent }) => ({
        sent: [...sent.filter((each) => each.id !== id), change].slice(-SENT_KEEP),
      }));
    };

    let id: string | undefined;
    if (watched?.link.open) {
      const result = await watched.link.send(message);
      const unanswered = !result.ok && (result.error === 'closed' || result.error === 'timeout');
      if (unanswered) this.reconnectIfSilent(tv, at);
      else {
        const outcome = result.ok
          ? { status: 'done' as const }
          : { status: 'failed' as const, error: result.error };
        record(result.id ?? `lan-${at}`, { until: at, ...outcome });
        return result;
      }
      id = result.id; // it may have arrived: under the same id the TV does it once
    }
    if (!commandWaits(message) && !tvTakesNow(tone)) return { ok: false, error: 'tv-off' };
    const result = await this.ports.mailbox.send(pairing, message, id);
    if (result.ok) {
      record(result.id ?? `mb-${at}`, { status: 'waiting', until: at + mailboxTtl(message) });
      this.setStatus(tv, ({ waiting }) => ({ waiting: waiting + 1 }));
    } else if (result.error === 'forgotten') this.setStatus(tv, () => ({ forgotten: true }));
    return result;
  };

  /** Changes a TV's settings. `what` names the change in the list of those sent. */
  patch = (tv: string, change: PatchPart['change'], what = ''): Promise<SendResult> =>
    this.queuePatch(tv, [{ what, change }]);

  /** Takes back a change that still waits in the mailbox. Those that wait together with it are sent again. */
  cancel = async (tv: string, id: string, part = 0): Promise<boolean> => {
    const pairing = this.pairingOf(tv);
    if (!pairing) return false;
    const { pending } = this.entryOf(tv);
    const others = pending?.id === id ? pending.parts.filter((_, at) => at !== part) : [];
    const cancelled = await this.ports.mailbox.cancel(pairing, id);
    if (!cancelled) await this.readMailbox(tv);
    else {
      this.wasCancelled(tv, id);
      const again = others.length > 0 ? await this.queuePatch(tv, others) : null;
      if (again && !again.ok) this.mark(tv, id, { status: 'failed', error: again.error });
    }
    return cancelled;
  };

  close = () => {
    for (const tv of [...this.entries.keys()]) this.forget(tv);
  };

  private queuePatch(tv: string, parts: readonly PatchPart[]): Promise<SendResult> {
    const entry = this.entryOf(tv);
    entry.queued = [...entry.queued, ...parts];
    this.ports.notify();
    const done = entry.lastPatch.then(() => this.patchOnce(tv, parts, true));
    entry.lastPatch = done
      .catch(() => {})
      .then(() => {
        entry.queued = entry.queued.filter((each) => !parts.includes(each));
        this.ports.notify();
      });
    return done;
  }

  private async patchOnce(tv: string, parts: readonly PatchPart[], retry: boolean): Promise<SendResult> {
    const entry = this.entryOf(tv);
    const { state } = entry.status;
    const link = entry.watched?.link;
    if (!state) return { ok: false, error: 'no-state' };
    const pending = !link?.open && entry.pending?.base === state.revision ? entry.pending : null;
    const before = pending?.doc ?? state.settings;
    const settings = parts.reduce((now, { change }) => change(now), copy(before));
    if (JSON.stringify(settings) === JSON.stringify(before))
      return { ok: true, via: link?.open ? 'lan' : 'mailbox' };

    const landsAt = (document: Settings) =>
      settingsRevision(settingsAfterPatch(state.settings, document as unknown as Fields));
    let base = state.revision;
    let replaced = false;
    if (pending) {
      entry.pending = null;
      const pairing = this.pairingOf(tv);
      if (pending.takenAt === undefined && pairing)
        replaced = await this.ports.mailbox.cancel(pairing, pending.id);
      if (replaced) this.wasCancelled(tv, pending.id);
      else base = landsAt(pending.doc);
    }
    const together = replaced && pending ? [...pending.parts, ...parts] : parts;
    const result = await this.send(
      tv,
      { type: 'patch', base, settings },
      {
        what: together.at(-1)?.what,
        ...(together.length > 1 && { parts: together.map(({ what }) => what) }),
        paths: changedPaths(state.settings, settings),
        revision: landsAt(settings),
      },
    );
    const moved = () =>
      this.waitUntil(() => this.entryOf(tv).status.state?.revision !== state.revision, SETTLE_MS);
    if (!result.ok) {
      // The change that had waited is lost with the one that took its place.
      if (replaced && pending) this.mark(tv, pending.id, { status: 'failed', error: result.error });
      if (result.error !== 'stale' || !retry) return result;
      if (link?.open) void link.send({ type: 'hello' });
      await moved();
      return this.patchOnce(tv, parts, false);
    }
    if (result.via === 'lan') await moved();
    else if (result.id) {
      entry.pending = { id: result.id, parts: together, base: state.revision, doc: settings };
    }
    return result;
  }

  private wasCancelled(tv: string, id: string) {
    const entry = this.entryOf(tv);
    if (entry.pending?.id === id) entry.pending = null;
    this.mark(tv, id, { status: 'cancelled' });
    this.setStatus(tv, ({ waiting }) => ({ waiting: Math.max(0, waiting - 1) }));
  }

  private mark(tv: string, id: string, outcome: Pick<SentChange, 'status' | 'error'>) {
    this.setStatus(tv, ({ sent }) => ({
      sent: sent.map((change) => (change.id === id ? { ...change, ...outcome } : change)),
    }));
  }

  private async readMailbox(tv: string) {
    const pairing = this.pairingOf(tv);
    const entry = this.entryOf(tv);
    const { sent: asked, waiting: waited } = entry.status;
    // Who speaks with the TV itself asks the mailbox only for what still lies there.
    if (!pairing || (entry.watched?.link.open && waited === 0)) return;
    const reply = await this.ports.mailbox.state(pairing);
    if (this.entries.get(tv) !== entry) return; // unpaired meanwhile
    const now = this.ports.now();
    entry.answeredAt = now;
    if (!reply) return this.setStatus(tv, () => ({ offline: false }));
    if ('error' in reply) {
      const forgotten = reply.error === 'forgotten';
      return this.setStatus(tv, () => (forgotten ? { forgotten, offline: false } : { offline: true }));
    }
    const { lanAt, sent: all, state: newest } = entry.status;
    const seenAt = seenOnPhoneClock(reply.seenAt, reply.now ?? '', now);
    // At home the TV may have told more since it left its state here.
    const isOld = seenAt !== null && lanAt !== null && seenAt < lanAt;
    const told = isOld ? { ...reply, state: null, revision: newest?.revision ?? null } : reply;
    // Of what was sent while it was asked, the mailbox can't tell yet.
    const isAsked = ({ id }: { id: string }) => asked.some((change) => change.id === id);
    const sent = [...settleSent(all.filter(isAsked), told, now), ...all.filter((each) => !isAsked(each))];
    if (entry.pending && isAsked(entry.pending)) entry.pending = settlePending(entry.pending, sent, told);
    const { state, waiting } = told;
    this.setStatus(tv, () => ({
      seenAt,
      waiting,
      offline: false,
      forgotten: false,
      sent,
      ...(state && !entry.watched?.link.open && { state, via: 'mailbox' }),
    }));
    if (state) this.learnAddress(tv, state);
  }

  private link(pairing: TvPairing): LanLink {
    const { tv } = pairing;
    const link: LanLink = new LanLink(pairing, {
      ...this.ports,
      onMessage: (saying) => {
        if (saying.type !== 'state') return;
        const { state } = saying;
        const lanAt = new Date(this.ports.now()).toISOString();
        this.setStatus(tv, () => ({ state, via: 'lan', lanAt, forgotten: false }));
        this.learnAddress(tv, state);
      },
      onConnectionChange: () => this.setStatus(tv, () => ({ via: link.open ? 'lan' : 'mailbox' })),
    });
    return link;
  }

  /** A TV may get another address. It is followed only within the home. */
  private learnAddress(tv: string, { net }: TvState) {
    const ip = net?.ip ?? '';
    const pairing = this.pairingOf(tv);
    if (!pairing || pairing.ip === ip || !isHomeAddress(ip)) return;
    void this.change(tv, (now) => ({ ...now, ip }));
    const { watched } = this.entryOf(tv);
    if (watched && !watched.link.open) this.reconnect(watched, { ...pairing, ip });
  }

  private reconnect(watched: WatchedTv, pairing: TvPairing) {
    watched.link.close();
    watched.link = this.link(pairing);
    watched.link.connect();
  }

  /** A TV without power, or left behind at home, never closes its line: one that stays silent is opened anew. */
  private reconnectIfSilent(tv: string, since: number) {
    const { watched, status } = this.entryOf(tv);
    if (!watched?.link.open || Date.parse(status.lanAt ?? '') >= since) return;
    watched.link.close();
    this.setStatus(tv, () => ({ via: 'mailbox' }));
    watched.link.connect();
    void this.readMailbox(tv);
  }

  private pollOn(tv: string, watched: WatchedTv) {
    watched.pollTimer = this.ports.timers.set(() => {
      if (!watched.link.open) watched.link.connect();
      void this.readMailbox(tv);
      this.pollOn(tv, watched);
    }, POLL_MS);
  }

  private release(tv: string, watched: WatchedTv) {
    this.ports.timers.clear(watched.pollTimer);
    if (watched.releaseTimer !== null) this.ports.timers.clear(watched.releaseTimer);
    watched.link.close();
    const entry = this.entries.get(tv);
    if (entry?.watched === watched) entry.watched = null;
  }

  private forget(tv: string) {
    const watched = this.entries.get(tv)?.watched;
    if (watched) this.release(tv, watched);
    this.entries.delete(tv);
    this.ports.notify();
  }

  private entryOf(tv: string): TvEntry {
    const entry = this.entries.get(tv) ?? {
      status: NO_CONTACT,
      watched: null,
      pending: null,
      queued: [],
      lastPatch: Promise.resolve(),
      answeredAt: 0,
    };
    if (this.pairingOf(tv)) this.entries.set(tv, entry);
    return entry;
  }

  private setStatus(tv: string, change: (status: TvStatus) => Partial<TvStatus>) {
    const entry = this.entryOf(tv);
    entry.status = { ...entry.status, ...change(entry.status) };
    this.ports.notify();
  }

  private change = (tv: string, change: (pairing: TvPairing) => TvPairing) =>
    this.save(this.pairings().map((pairing) => (pairing.tv === tv ? change(pairing) : pairing)));

  private async save(next: readonly TvPairing[]) {
    const saved = await this.ports.pairings.save(next);
    this.ports.notify();
    return saved;
  }

  /** Looks now and then, until it is so or the time is over. */
  private waitUntil(isSo: () => boolean, ms: number): Promise<void> {
    const end = this.ports.now() + ms;
    return new Promise((done) => {
      const look = () => {
        if (isSo() || this.ports.now() >= end) done();
        else this.ports.timers.set(look, LOOK_MS);
      };
      look();
    });
  }
}

const copy = <Value>(value: Value): Value => JSON.parse(JSON.stringify(value));

function tryOr<Value>(make: () => Value, otherwise: Value): Value {
  try {
    return make();
  } catch {
    return otherwise;
  }
}
