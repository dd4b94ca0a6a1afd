import { isRecord } from '@/core/json';
import { DAY_MS, HOUR_MS } from '@/core/numbers';
import type { TextKey } from '@/core/text/en';

// The messages sent to a TV, with their outcomes.

export type SentChange = {
  /** The envelope's id. */
  id: string;
  /** What the change is called on screen. */
  what: string;
  /** What each change in it is called, if there are several. */
  parts?: readonly string[];
  /** Whether it may wait in the mailbox until the TV is on. */
  waits: boolean;
  at: number;
  /** When the mailbox drops it. */
  until: number;
  status: 'waiting' | 'taken' | 'done' | 'failed' | 'gone' | 'cancelled';
  error?: string;
  /** The paths of the settings that it changes. */
  paths?: readonly string[];
  /** The revision of the TV's settings after the change. */
  revision?: string;
};

/** The fields that only settings changes have. */
export type SentDetails = Pick<Partial<SentChange>, 'what' | 'parts' | 'paths' | 'revision'>;

export type SentOutcome = Pick<SentChange, 'status' | 'error'>;

const SENT_KEEP = 20;
const SENT_KEEP_MS = DAY_MS;
const SENT_KEEP_AFTER_MS = HOUR_MS;

/** What the mailbox reports. Null if it reports nothing. */
export type MailboxReading = {
  /** The messages that wait for the TV. `ttl` is how long the mailbox keeps one, in ms, if it tells that. */
  queue: readonly { id: string; ttl?: number }[] | null;
  results: readonly { to: string; ok: boolean; error?: string }[];
  revision: string | null;
};

/** Replaces the entry with the same id, or adds one. */
export const withSent = (sent: readonly SentChange[], change: SentChange): SentChange[] =>
  [...sent.filter(({ id }) => id !== change.id), change].slice(-SENT_KEEP);

export const withOutcome = (sent: readonly SentChange[], id: string, outcome: SentOutcome): SentChange[] =>
  sent.map((change) => (change.id === id ? { ...change, ...outcome } : change));

/** Updates the outcomes by what the mailbox reports, and drops old entries. */
export function settleSent(
  sent: readonly SentChange[],
  { queue, results, revision }: MailboxReading,
  now: number,
): SentChange[] {
  const settled = sent.map((change): SentChange => {
    const open = change.status === 'waiting' || change.status === 'taken';
    const result = open && results.findLast(({ to }) => to === change.id);
    if (result) {
      return result.ok
        ? { ...change, status: 'done' }
        : { ...change, status: 'failed', error: result.error ?? 'unknown' };
    }
    if (change.status !== 'waiting') return change;
    if (change.revision && change.revision === revision) return { ...change, status: 'done' };
    if (now >= change.until) return { ...change, status: 'gone' };
    return queue && !queue.some(({ id }) => id === change.id) ? { ...change, status: 'taken' } : change;
  });
  return settled
    .filter(({ at, until }) => now - at < SENT_KEEP_MS || now - until < SENT_KEEP_AFTER_MS)
    .slice(-SENT_KEEP);
}

export const waitingFor = (sent: readonly SentChange[]) => sent.filter(({ status }) => status === 'waiting');

/** Leaves out commands: a TV that is turned on later no longer obeys them. */
export const waitingChanges = (sent: readonly SentChange[]) => waitingFor(sent).filter(({ waits }) => waits);

/** The newest change at one of these paths, or above or below it. */
export function sentMark(sent: readonly SentChange[], paths: readonly string[]): SentChange | null {
  const touches = (a: string, b: string) => a === b || a.startsWith(`${b}.`) || b.startsWith(`${a}.`);
  return (
    sent.findLast((change) =>
      change.paths?.some((touched) => paths.some((path) => touches(touched, path))),
    ) ?? null
  );
}

export const sentMarkKey = ({ status }: SentChange): TextKey => `tvs.outcome.${status}`;

/** The dotted paths at which two documents differ. */
export function changedPaths(before: unknown, after: unknown, path = ''): string[] {
  if (!isRecord(before) || !isRecord(after))
    return JSON.stringify(before) === JSON.stringify(after) ? [] : [path];
  const keys = new Set([...Object.keys(before), ...Object.keys(after)]);
  return [...keys].flatMap((key) => changedPaths(before[key], after[key], path ? `${path}.${key}` : key));
}
