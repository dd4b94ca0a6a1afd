import type { KeyValueStore } from '@/core/document/split-store';

export type ArtReport = { at: number; on: boolean; kind: string };

export type ArtReturnInput = {
  /** The user wants it, and the set has an art mode. */
  enabled: boolean;
  available: boolean;
  wasInBackground: boolean;
  pausedApps: number;
  cameForwardAt: number;
  reports: readonly ArtReport[];
};

const REPORT_BEFORE_MS = 60_000;
const REPORT_AFTER_MS = 30_000;
/** If the art mode changed this shortly before the app came forward, the app was the reason. */
const GAVE_WAY_MS = 5000;

/** Whether the TV returns to its art after the adhan. */
export function shouldReturnToArt(input: ArtReturnInput): boolean {
  const { enabled, available, wasInBackground, pausedApps, cameForwardAt, reports } = input;
  if (!enabled || !available || !wasInBackground || pausedApps > 0) return false;
  const near = reports.filter(
    ({ at }) => at >= cameForwardAt - REPORT_BEFORE_MS && at <= cameForwardAt + REPORT_AFTER_MS,
  );
  const gaveWay = ({ on, kind, at }: ArtReport) =>
    on || (kind === 'changed' && at >= cameForwardAt - GAVE_WAY_MS);
  return near.length === 0 || near.some(gaveWay);
}

export type LoggedEvent = { t: string; ev: string; d?: unknown };

/** Keeps the last events of a TV over its restarts, to find out what went wrong. */
export class EventLog {
  constructor(
    private readonly store: KeyValueStore,
    private readonly clock: { now(): Date },
    private readonly key = 'velmo_log',
    private readonly max = 200,
  ) {}

  log(event: string, detail?: unknown) {
    try {
      const entry = { t: String(this.clock.now()), ev: event, ...(detail !== undefined && { d: detail }) };
      this.store.set(this.key, JSON.stringify([...this.dump(), entry].slice(-this.max)));
    } catch {} // the app goes on without a log
  }

  dump(): LoggedEvent[] {
    try {
      const entries = JSON.parse(this.store.get(this.key) ?? '[]');
      return Array.isArray(entries) ? entries : [];
    } catch {
      return [];
    }
  }

  clear() {
    this.store.remove(this.key);
  }
}
