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

/** What a patch changes: settings that the TV has, or will have once it has applied the patches before. */
type PatchBase = {
  settings: Settings;
  revision: string;
  /** The revisions that the TV may report until it has applied the patch. */
  reported: readonly string[];
};

/** A patch that waits in the mailbox. The next change is added to it. */
type PendingPatch = {
  id: string;
  parts: readonly PatchPart[];
  base: PatchBase;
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
    return this.queued.reduce((settings, { change }) => {
      try {
        return change(deepCopy(settings));
      } catch {
        return settings; // `add` rejects with the error
      }
    }, this.pendingFor(state)?.doc ?? state.settings);
  }

  add(part: PatchPart): Promise<SendResult> {
    this.queued = [...this.queued, part];
    this.tv.notify();
    const result = this.inTurn(() => this.send(part));
    const leave = () => {
      this.queued = this.queued.filter((each) => each !== part);
      this.tv.notify();
    };
    result.then(leave, leave);
    return result;
  }

  /** Takes a patch out of the mailbox and sends it again without one part. False if it is no longer there. */
  cancel(id: string, index: number): Promise<boolean> {
    // By its turn, another patch may have taken over the part.
    const part = this.pending?.id === id ? this.pending.parts[index] : null;
    return this.inTurn(async () => {
      const { pending } = this;
      if (!part) return this.withdraw(id);
      if (!pending?.parts.includes(part)) return false;
      const others = pending.parts.filter((each) => each !== part);
      if (others.length === 0) return this.withdraw(pending.id);
      if (!(await this.tv.cancelMessage(pending.id))) return false;
      await this.replace(pending, others, changed(pending.base.settings, others));
      return true;
    });
  }

  /** Forgets the pending patch once the TV has dealt with it. `isCovered` tells which messages the reading includes. */
  settle(sent: readonly SentChange[], reading: PatchReading, isCovered: (change: { id: string }) => boolean) {
    if (this.pending && isCovered(this.pending)) this.pending = settlePending(this.pending, sent, reading);
  }

  private inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
    const result = this.last.then(work);
    this.last = result.catch(() => {});
    return result;
  }

  private pendingFor({ revision }: TvState): PendingPatch | null {
    return this.pending?.base.reported.includes(revision) ? this.pending : null;
  }

  private async send(part: PatchPart): Promise<SendResult> {
    const { state, isAtHome } = this.tv;
    if (!state) return { ok: false, error: 'no-state' };
    const pending = this.pendingFor(state);
    const before = pending?.doc ?? state.settings;
    const settings = changed(before, [part]);
    if (JSON.stringify(settings) === JSON.stringify(before))
      return { ok: true, via: isAtHome ? 'lan' : 'mailbox' };

    const isWaiting = pending !== null && pending.takenAt === undefined;
    if (isWaiting && (await this.tv.cancelMessage(pending.id)))
      return this.replace(pending, [...pending.parts, part], settings);
    return this.post([part], baseAfter(state, pending), settings);
  }

  /**
   * Sends a patch in place of one that was taken out of the mailbox. That one counts as waiting until then, so that no
   * screen shows its changes as cancelled. If sending fails, the changes of both are lost.
   */
  private async replace(withdrawn: PendingPatch, parts: readonly PatchPart[], settings: Settings) {
    const result = await this.post(parts, withdrawn.base, settings);
    this.tv.setOutcome(withdrawn.id, { status: 'cancelled' });
    if (result.ok) return result;
    this.pending = null;
    this.tv.setOutcome(withdrawn.id, { status: 'failed', error: result.error });
    return result;
  }

  private async post(
    parts: readonly PatchPart[],
    base: PatchBase,
    settings: Settings,
    isRetry = false,
  ): Promise<SendResult> {
    const { revision } = this.tv.state ?? base;
    const result = await this.tv.send(
      { type: 'patch', base: base.revision, settings },
      {
        what: parts.at(-1)?.what,
        ...(parts.length > 1 && { parts: parts.map(({ what }) => what) }),
        paths: changedPaths(base.settings, settings),
        revision: settingsRevision(settingsAfterPatch(base.settings, settings)),
      },
    );
    if (result.ok) {
      if (result.via === 'lan') await this.tv.waitForChange(revision);
      const id = result.via === 'mailbox' && result.id;
      this.pending = id ? { id, parts, base, doc: settings } : null;
      return result;
    }
    if (result.error !== 'stale' || isRetry) return result;
    // The TV's settings have changed meanwhile: apply the changes to the new ones.
    this.tv.askForState();
    await this.tv.waitForChange(revision);
    const now = this.tv.state ? baseAfter(this.tv.state, null) : base;
    return this.post(parts, now, changed(now.settings, parts), true);
  }

  private async withdraw(id: string): Promise<boolean> {
    if (!(await this.tv.cancelMessage(id))) return false;
    if (this.pending?.id === id) this.pending = null;
    this.tv.setOutcome(id, { status: 'cancelled' });
    return true;
  }
}

const changed = (settings: Settings, parts: readonly PatchPart[]): Settings =>
  parts.reduce((now, { change }) => change(now), deepCopy(settings));

/** What a patch changes that follows `pending`. */
function baseAfter(state: TvState, pending: PendingPatch | null): PatchBase {
  if (!pending) return { settings: state.settings, revision: state.revision, reported: [state.revision] };
  const settings = settingsAfterPatch(pending.base.settings, pending.doc);
  const revision = settingsRevision(settings);
  return { settings, revision, reported: [...pending.base.reported, revision] };
}

function settlePending(
  pending: PendingPatch,
  sent: readonly SentChange[],
  { queue, revision, seenAt }: PatchReading,
): PendingPatch | null {
  if (revision && !pending.base.reported.includes(revision)) return null;
  const status = sent.find(({ id }) => id === pending.id)?.status;
  if (status !== 'waiting' && status !== 'taken') return null;
  if (!queue || queue.some(({ id }) => id === pending.id)) return pending;
  if (pending.takenAt === undefined) return { ...pending, takenAt: seenAt };
  return pending.takenAt === seenAt ? pending : null;
}
