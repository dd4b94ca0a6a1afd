import type { Settings } from '@/core/document/document';
import type { IqamahRule, JumuahSession } from '@/core/document/masjid-times';
import { zoneMinutesAt } from '@/core/prayer/civil-date';
import { tryCalculate } from '@/core/prayer/day';
import type { FardPrayer, PerPrayer } from '@/core/prayer/terms';
import { wrapToDay } from '@/core/text/time-field';
import { masjidDateAt, masjidPrayers } from './day';
import { masjidZone } from './in-force';
import { iqamahFits } from './iqamah-warnings';

// The rules by which the user edits a masjid's iqamahs and Friday sessions.

export const AFTER_MAX = 90;
export const AFTER_QUICK = [3, 5, 10, 15, 20, 30] as const;

/** An iqamah rule. Null stands for "off". */
export type IqamahValue = { mode: 'at' | 'after'; minutes: number };

/** The sheet keeps both the time and the offset, so that neither is lost by looking at the other. */
export type IqamahDraft = { mode: 'at' | 'after'; at: number; after: number };

export type JumuahTimes = Pick<JumuahSession, 'khutbah' | 'prayer'>;

/** What the sheet begins with where a prayer has no iqamah yet. */
const INITIAL_DRAFTS: PerPrayer<IqamahDraft> = {
  fajr: { mode: 'at', at: 6 * 60, after: 20 },
  dhuhr: { mode: 'at', at: 13.5 * 60, after: 15 },
  asr: { mode: 'at', at: 16 * 60, after: 15 },
  maghrib: { mode: 'after', at: 18 * 60, after: 5 },
  isha: { mode: 'at', at: 20 * 60, after: 15 },
};
const JUMUAH_START = { khutbah: 13 * 60, prayer: 13.5 * 60 };
const KHUTBAH_MINUTES = 30;
const QUARTER = 15;
export const JUMUAH_FIRST: JumuahTimes = { khutbah: JUMUAH_START.khutbah, prayer: null };

export const stepAfter = (minutes: number, delta: number) =>
  Math.min(AFTER_MAX, Math.max(0, Math.round(minutes) + delta));

/** The usual time, or soon after the prayer begins if the usual time is outside of it today. */
export function firstIqamah(prayer: FardPrayer, settings: Settings, now: Date): number {
  const usual = INITIAL_DRAFTS[prayer].at;
  const fits = iqamahFits(settings, now, prayer, usual);
  return fits ? usual : (soonAfter(prayer, settings, now) ?? usual);
}

/** The first quarter of an hour after a prayer begins today. Null if that can't be calculated. */
export function soonAfter(prayer: FardPrayer, settings: Settings, now: Date): number | null {
  const day = tryCalculate(() => masjidPrayers(masjidDateAt(now, settings), settings));
  return day && wrapToDay(Math.ceil(zoneMinutesAt(day[prayer], masjidZone(settings)) / QUARTER) * QUARTER);
}

/** `first` is suggested if the prayer has no iqamah yet. */
export function sheetStart(prayer: FardPrayer, value: IqamahValue | null, first: number): IqamahDraft {
  const start = { ...INITIAL_DRAFTS[prayer], at: first };
  if (!value) return start;
  const { mode, minutes } = value;
  return mode === 'at'
    ? { ...start, mode, at: wrapToDay(minutes) }
    : { ...start, mode, after: stepAfter(minutes, 0) };
}

export const sheetValue = ({ mode, at, after }: IqamahDraft): IqamahValue =>
  mode === 'at' ? { mode, minutes: wrapToDay(at) } : { mode, minutes: stepAfter(after, 0) };

export const iqValueOf = ({ mode, minutes }: IqamahRule): IqamahValue | null =>
  mode === 'off' ? null : { mode, minutes };

/** Sets one part of a session. The khutbah never comes after the prayer, so the other part gives way. */
export function withJumuah(times: JumuahTimes, part: keyof JumuahTimes, minutes: number): JumuahTimes {
  const next = { ...times, [part]: wrapToDay(minutes) };
  const { khutbah, prayer } = next;
  return khutbah !== null && prayer !== null && prayer < khutbah
    ? { khutbah: next[part], prayer: next[part] }
    : next;
}

/** Adds the khutbah or the prayer, half an hour from the other, or removes it. The last one can't be removed. */
export function withJumuahPart(times: JumuahTimes, part: keyof JumuahTimes, on: boolean): JumuahTimes {
  const other = part === 'khutbah' ? times.prayer : times.khutbah;
  if (on === (times[part] !== null) || (!on && other === null)) return times;
  if (!on) return { ...times, [part]: null };
  if (other === null) return { ...times, [part]: JUMUAH_START[part] };
  return {
    ...times,
    [part]: part === 'prayer' ? wrapToDay(other + KHUTBAH_MINUTES) : Math.max(0, other - KHUTBAH_MINUTES),
  };
}

export const hasTime = ({ khutbah, prayer }: JumuahTimes) => khutbah !== null || prayer !== null;

/** Gives the edited sessions their names: unchanged ones keep theirs, and a changed one takes the name that is left. */
export function withLabels(
  edited: readonly JumuahTimes[],
  before: readonly JumuahSession[],
): JumuahSession[] {
  const left = [...before];
  const take = (at: number) => (at < 0 ? undefined : left.splice(at, 1)[0]);
  const same = edited.map((times) =>
    take(left.findIndex(({ khutbah, prayer }) => khutbah === times.khutbah && prayer === times.prayer)),
  );
  const changed = edited.length === before.length ? left : [];
  return edited.map(({ khutbah, prayer }, at) => ({
    khutbah,
    prayer,
    label: (same[at] ?? changed.shift())?.label ?? '',
  }));
}
