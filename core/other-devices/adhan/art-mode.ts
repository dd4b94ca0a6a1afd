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
/** A change so shortly before means that the art gave way to the app. */
const GAVE_WAY_MS = 5000;

/** Whether a set that came forward for the adhan goes back to showing its art. */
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

/** The last events of a set that nobody can look into, kept over its restarts. */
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
    } catch {} // a log never stands in the way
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
