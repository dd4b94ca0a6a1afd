import type { SeasonState } from '@/core/companion/season';
import { STAGE_KINDS, type StageKind } from '@/core/document/terms';
import { MINUTE_MS } from '@/core/numbers';
import type { PrayerContext, PrayerStart } from '@/core/prayer/context';
import { mod } from './turn';

// Which worlds the stage has, and which one it shows. The prayer world is always among them.

type Season = Pick<SeasonState, 'which' | 'hold'>;
type PrayerCard = 'upcoming' | 'current' | 'fajr-valid' | 'last-third';

export type ModeChoice =
  { kind: 'adhan' } | { kind: 'prayer'; card: PrayerCard } | { kind: 'ambient'; which: string };

export type StageChoice =
  | { kind: 'prayer'; card: PrayerCard | 'ambient' }
  | { kind: 'season'; which: NonNullable<Season['which']> }
  | { kind: Exclude<StageKind, 'prayer' | 'season'> };

type Moment = {
  now: Date;
  prayer: Pick<PrayerContext, 'state' | 'current' | 'previous' | 'fajrStillValid' | 'inLastThird' | 'night'>;
  /** When the delayed adhan of the prayer at hand will sound. */
  pendingAdhanAt: Date | null;
  /** How long a prayer stays in front after it began. */
  focusMinutes: number;
  seasonal?: Season;
};

/** The worlds that the settings allow, with the seasonal one while it has something to show. */
export function stageKinds(kinds: readonly StageKind[], seasonal?: Season): StageKind[] {
  const lasting = kinds.filter((kind) => kind !== 'season');
  return stageSequence(seasonal?.which ? [...lasting, 'season'] : lasting);
}

export const stageSequence = (available: readonly StageKind[]): StageKind[] =>
  STAGE_KINDS.filter((kind) => kind === 'prayer' || available.includes(kind));

export function stageKind(step: number, available: readonly StageKind[], offset = 0): StageKind {
  const sequence = stageSequence(available);
  return sequence[mod(step + offset, sequence.length)];
}

/** The chosen world; without a choice the prayer in focus, a season that holds the stage, or each in its turn. */
export function selectStage({
  manual,
  available,
  step = 0,
  ...moment
}: Moment & { manual?: StageKind; available: readonly StageKind[]; step?: number }): StageChoice {
  const { seasonal } = moment;
  const mode = selectMode({ ...moment, adhanPlaying: false, lastAdhanEnd: null, ambient: 'art' });
  const show = (kind: StageKind): StageChoice => {
    if (kind === 'season' && seasonal?.which) return { kind, which: seasonal.which };
    if (kind !== 'season' && kind !== 'prayer') return { kind };
    return { kind: 'prayer', card: mode.kind === 'prayer' ? mode.card : 'ambient' };
  };
  if (manual) return show(stageSequence(available).includes(manual) ? manual : 'prayer');
  if (mode.kind === 'prayer') return show('prayer');
  return show(seasonal?.which && seasonal.hold ? 'season' : stageKind(step, available));
}

/** What a display that sounds the adhan itself shows: the adhan, a prayer in focus, or its ambient picture. */
export function selectMode({
  now,
  prayer,
  adhanPlaying,
  lastAdhanEnd,
  pendingAdhanAt,
  focusMinutes,
  ambient,
  seasonal,
}: Moment & {
  adhanPlaying: boolean;
  lastAdhanEnd: { prayer: PrayerStart['prayer']; at: Date } | null;
  ambient: string;
}): ModeChoice {
  const { state, current, previous, fajrStillValid, inLastThird, night } = prayer;
  const isFresh = (since: Date) => Number(now) - Number(since) < focusMinutes * MINUTE_MS;
  const awaitsAdhan = pendingAdhanAt !== null && pendingAdhanAt > now;
  const adhanAfter = (begun: PrayerStart) =>
    lastAdhanEnd?.prayer === begun.prayer && lastAdhanEnd.at > begun.start ? lastAdhanEnd.at : null;

  if (adhanPlaying) return { kind: 'adhan' };
  if (state === 'UPCOMING_PRAYER' || state === 'BETWEEN_WINDOWS') return { kind: 'prayer', card: 'upcoming' };
  if (current && (awaitsAdhan || isFresh(adhanAfter(current) ?? current.start))) {
    return { kind: 'prayer', card: 'current' };
  }
  const fajrAdhan = fajrStillValid ? adhanAfter(previous) : null;
  if (fajrStillValid && (awaitsAdhan || (fajrAdhan && isFresh(fajrAdhan)))) {
    return { kind: 'prayer', card: 'fajr-valid' };
  }
  if (inLastThird && isFresh(night.lastThird)) return { kind: 'prayer', card: 'last-third' };
  const holds = seasonal?.which && (seasonal.hold || ambient === 'calendar');
  return { kind: 'ambient', which: holds ? (seasonal.which ?? ambient) : ambient };
}
