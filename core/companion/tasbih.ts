import type { Settings } from '@/core/document/document';
import {
  type DeviceRecords,
  TASBIH_RINGS,
  tasbihFor,
  type WindowKey,
  windowKeyAt,
} from '@/core/document/records';
import { reckoningOf } from '@/core/masjid/reckoning';
import { placeDateAt } from '@/core/prayer/civil-date';
import type { PrayerContext } from '@/core/prayer/context';
import type { FardPrayer } from '@/core/prayer/terms';
import { minutesAfter } from './iftar';
import { companionLevel } from './level';
import { ramadanDayOf } from './ramadan';

const TASBIH_MINUTES = 45;
export type TasbihState = {
  window: WindowKey;
  prayer: FardPrayer;
  counts: readonly number[];
  of: readonly number[];
};

/**
 * The tasbih is offered for a while after each prayer. In Ramadan it waits until maghrib is prayed, which is after iftar.
 */
export function tasbihHours(
  { at, previous }: PrayerContext,
  settings: Settings,
): [from: Date, until: Date] | null {
  if (companionLevel(at, settings) !== 'full') return null;
  const afterIftar =
    previous.prayer === 'maghrib' &&
    ramadanDayOf(placeDateAt(previous.start, settings.location.zone ?? ''), reckoningOf(settings)) !== null;
  const from = minutesAfter(previous.start, afterIftar ? settings.adhan.delayMinutes.maghrib : 0);
  return [from, minutesAfter(from, TASBIH_MINUTES)];
}

export function tasbihAt(
  context: PrayerContext,
  settings: Settings,
  device: DeviceRecords,
): TasbihState | null {
  const [from, until] = tasbihHours(context, settings) ?? [];
  if (!from || !until || context.at < from || context.at >= until) return null;
  const window = windowKeyAt(context, settings.location.zone ?? '');
  return { window, prayer: context.previous.prayer, counts: tasbihFor(device, window), of: TASBIH_RINGS };
}

/** Adds one to a ring that isn't full. All rings begin anew after each prayer. */
export function withTasbihTap(device: DeviceRecords, window: WindowKey, ring: number): DeviceRecords {
  const counts = tasbihFor(device, window);
  if (!(counts[ring] < TASBIH_RINGS[ring])) return device;
  counts[ring] += 1;
  return { ...device, tasbih: { window, counts } };
}
