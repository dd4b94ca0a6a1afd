import type { Settings } from '@/core/document/document';
import { iqamahKnown, type MasjidState } from '@/core/document/masjid';
import type { MasjidPart } from '@/core/document/masjid-terms';
import { DAY_MS } from '@/core/numbers';
import type { CivilDate } from '@/core/prayer/civil-date';
import { todayAt } from '@/core/prayer/civil-date';
import { FARD, type FardPrayer } from '@/core/prayer/terms';
import { effectiveMasjid, masjidMaySend } from './in-force';

/** Why the masjid's times could not be read. */
type MasjidFailureKind = 'offline' | 'site' | 'gone' | 'unreadable';

/** Where the times of the masjid in force come from, and how good they are by now. */
export type MasjidSourceState = {
  kind: 'none' | 'typed' | 'feed' | 'page';
  /** "" without a source, as `fetchedAt` is null. */
  vendor: string;
  fetchedAt: string | null;
  /** The parts that the user typed over, and when they last did. */
  yours: MasjidPart[];
  yoursSince: CivilDate | null;
  failure: { kind: MasjidFailureKind; code: string; at: string } | null;
  /** The times may have changed since they were read. */
  stale: boolean;
  /** The prayers of which only the last known time is left. */
  lastKnown: FardPrayer[];
  /** A private place, whose site is never read. */
  held: boolean;
};

const STALE_MS = 3 * DAY_MS;

const KIND_OF_CODE: Record<string, MasjidFailureKind> = {
  network: 'offline',
  unreachable: 'site',
  'nothing-found': 'gone',
};

export const masjidFailureKind = (code: string): MasjidFailureKind => KIND_OF_CODE[code] ?? 'unreadable';

/** Whether the user has typed the times. Without a source, only Friday's sessions can come from the directory. */
function isTyped(masjid: MasjidState | null): boolean {
  const listed = !masjid || masjid.place?.id || masjid.unplaced;
  return !listed || [...FARD, 'jumuah' as const].some((part) => masjid?.marks?.[part]);
}

export function masjidSourceState(settings: Settings, now: Date): MasjidSourceState {
  const { masjid, friday, today, away } = effectiveMasjid(settings, now);
  const { source } = masjid;
  const marks = today || away !== null ? {} : (settings.masjid.marks ?? {});
  const yours = Object.keys(marks) as MasjidPart[];
  const since = yours.flatMap((part) => marks[part]?.since ?? []).sort();
  const typed = { yours, yoursSince: since.at(-1) ?? null };
  if (!source) {
    const known = iqamahKnown(masjid) || friday.sessions.length > 0;
    const kind = known && isTyped(today ? today.masjid : settings.masjid) ? 'typed' : 'none';
    const nothing = { failure: null, stale: false, lastKnown: [], held: false };
    return { kind, vendor: '', fetchedAt: null, ...typed, ...nothing };
  }

  const { fetchedAt, validUntil, vendor, confidence } = source;
  const failure =
    'failure' in source
      ? { kind: masjidFailureKind(source.failure), code: source.failure, at: source.failedAt }
      : null;
  const held = !today && !masjidMaySend(settings);
  const age = now.getTime() - Date.parse(fetchedAt);
  const date = todayAt(now, settings);
  const isOver = (prayer: FardPrayer) => failure?.kind === 'gone' || date > (validUntil?.[prayer] ?? date);
  return {
    kind: confidence,
    vendor,
    fetchedAt,
    ...typed,
    failure,
    held,
    stale: (failure !== null || held) && !(age < STALE_MS),
    lastKnown: FARD.filter(
      (prayer) => !marks[prayer] && masjid.iqamah[prayer].mode !== 'off' && isOver(prayer),
    ),
  };
}
