import type { Settings } from '@/core/document/document';
import type { SendResult } from './lan-link';
import type { RemoteMessage, TvState } from './messages';
import { deepCopy, settingsAfterPatch } from './patches';
import { settingsRevision } from './seal';
import {
  changedPaths,
  type MailboxReading,
  type SentChange,
  type SentDetails,
  type SentOutcome,
} from './sent-changes';

/** One change of a TV's settings. `change` may alter the document that it gets. */
export type PatchPart = { what: string; change: (settings: Settings) => Settings };

/** A patch that waits in the mailbox. The next change is added to it. */
type PendingPatch = {
  id: string;
  parts: readonly PatchPart[];
  base: string;
  doc: Settings;
  /** The `seenAt` of the reading in which the patch was first missing from the mailbox. */
  takenAt?: string | null;
};

type PatchReading = Pick<MailboxReading, 'queue' | 'revision'> & { seenAt: string | null };

/** The TV whose settings are changed. */
type Target = {
  readonly state: TvState | null;
  /** Whether the link over the home network is open. */
  readonly isAtHome: boolean;
  send: (message: RemoteMessage, details: SentDetails) => Promise<SendResult>;
  /** Removes a message from the mailbox. False if it is no longer there. */
  cancelMessage: (id: string) => Promise<boolean>;
  setOutcome: (id: string, outcome: SentOutcome) => void;
  /** Resolves when the TV reports a revision other than this one, or after 3 seconds. */
  waitForChange: (revision: string) => Promise<void>;
  /** Does nothing while the link is closed. */
  askForState: () => void;
  notify: () => void;
};

/** Sends changes of a TV's settings one after another: each patch holds all settings, so it must build on the last. */
export class PatchQueue {
  private queued: readonly PatchPart[] = [];
  private last: Promise<unknown> = Promise.resolve();
  private pending: PendingPatch | null = null;

  constructor(private readonly tv: Target) {}

  /** The TV's settings as they will be once all changes have arrived. */
  preview(state: TvState): Settings {
    const base = this.pending?.base === state.revision ? this.pending.doc : state.settings;
    return this.queued.reduce((settings, { change }) => {
      try {
        return change(deepCopy(settings));
      } catch {
        return settings; // `add` rejects with the error
      }
    }, base);
  }

  add(parts: readonly PatchPart[]): Promise<SendResult> {
    this.queued = [...this.queued, ...parts];
    this.tv.notify();
    const result = this.last.then(() => this.send(parts));
    this.last = result
      .catch(() => {})
      .then(() => {
        this.queued = this.queued.filter((part) => !parts.includes(part));
        this.tv.notify();
      });
    return result;
  }

  /** Takes a patch out of the mailbox and sends it again without one part. False if it is no longer there. */
  async cancel(id: string, part: number): Promise<boolean> {
    const others = this.pending?.id === id ? this.pending.parts.filter((_, index) => index !== part) : [];
    if (!(await this.withdraw(id))) return false;
    const result = others.length > 0 ? await this.add(others) : null;
    if (result && !result.ok) this.tv.setOutcome(id, { status: 'failed', error: result.error });
    return true;
  }

  /** Forgets the pending patch once the TV has dealt with it. `isCovered` tells which messages the reading includes. */
  settle(sent: readonly SentChange[], reading: PatchReading, isCovered: (change: { id: string }) => boolean) {
    if (this.pending && isCovered(this.pending)) this.pending = settlePending(this.pending, sent, reading);
  }

  private async send(parts: readonly PatchPart[], isRetry = false): Promise<SendResult> {
    const { state, isAtHome } = this.tv;
    if (!state) return { ok: false, error: 'no-state' };
    const pending = !isAtHome && this.pending?.base === state.revision ? this.pending : null;
    const before = pending?.doc ?? state.settings;
    const settings = parts.reduce((now, { change }) => change(now), deepCopy(before));
    if (JSON.stringify(settings) === JSON.stringify(before))
      return { ok: true, via: isAtHome ? 'lan' : 'mailbox' };

    if (pending) this.pending = null;
    const isWaiting = pending !== null && pending.takenAt === undefined;
    const replaced = isWaiting && (await this.withdraw(pending.id)) ? pending : null;
    const allParts = [...(replaced?.parts ?? []), ...parts];
    const revisionAfter = (document: Settings) =>
      settingsRevision(settingsAfterPatch(state.settings, document));
    // A patch that couldn't be withdrawn is with the TV, which has its settings by the time this one arrives.
    const base = pending && !replaced ? revisionAfter(pending.doc) : state.revision;
    const result = await this.tv.send(
      { type: 'patch', base, settings },
      {
        what: allParts.at(-1)?.what,
        ...(allParts.length > 1 && { parts: allParts.map(({ what }) => what) }),
        paths: changedPaths(state.settings, settings),
        revision: revisionAfter(settings),
      },
    );

    if (result.ok) {
      if (result.via === 'lan') await this.tv.waitForChange(state.revision);
      else if (result.id)
        this.pending = { id: result.id, parts: allParts, base: state.revision, doc: settings };
      return result;
    }
    // The changes of the replaced patch are lost, too.
    if (replaced) this.tv.setOutcome(replaced.id, { status: 'failed', error: result.error });
    if (result.error !== 'stale' || isRetry) return result;
    // The TV's settings have changed meanwhile: apply the changes to the new ones.
    this.tv.askForState();
    await this.tv.waitForChange(state.revision);
    return this.send(parts, true);
  }

  private async withdraw(id: string): Promise<boolean> {
    if (!(await this.tv.cancelMessage(id))) return false;
    if (this.pending?.id === id) this.pending = null;
    this.tv.setOutcome(id, { status: 'cancelled' });
    return true;
  }
}

function settlePending(
  pending: PendingPatch,
  sent: readonly SentChange[],
  { queue, revision, seenAt }: PatchReading,
): PendingPatch | null {
  if (revision && revision !== pending.base) return null;
  const status = sent.find(({ id }) => id === pending.id)?.status;
  if (status !== 'waiting' && status !== 'taken') return null;
  if (!queue || queue.some(({ id }) => id === pending.id)) return pending;
  if (pending.takenAt === undefined) return { ...pending, takenAt: seenAt };
  return pending.takenAt === seenAt ? pending : null;
}
