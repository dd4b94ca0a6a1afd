import { Subscribers } from '@/core/subscribers';

export type LogEntry = { at: number; event: string; detail?: string };

const ENTRIES_MAX = 400;

const entries: LogEntry[] = [];
const subscribers = new Subscribers();

/** Adds to the log of this run. The app never sends the log: only the user can share it. */
export function log(event: string, detail?: unknown): void {
  const text = detailText(detail);
  entries.push({ at: Date.now(), event, ...(text && { detail: text }) });
  entries.splice(0, entries.length - ENTRIES_MAX);
  subscribers.notify();
}

/** Oldest first. */
export const logEntries = (): readonly LogEntry[] => entries;

export const onLog = subscribers.add;

export const logText = (): string =>
  entries
    .map(({ at, event, detail }) => [new Date(at).toISOString(), event, detail].filter(Boolean).join(' '))
    .join('\n');

function detailText(detail: unknown): string {
  if (detail === undefined || detail === null) return '';
  // As JSON an error would be `{}`.
  if (typeof detail === 'string' || detail instanceof Error) return String(detail);
  try {
    return JSON.stringify(detail) ?? String(detail);
  } catch {
    return String(detail);
  }
}
