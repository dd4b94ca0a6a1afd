import { MINUTE_MS } from '@/core/numbers';
import type { PrayerContext } from '@/core/prayer/context';
import { mod } from '@/core/stage/turn';

// How a display that is on all day rotates its pictures and avoids burn-in. The paired TVs use these rules.

export const ROTATION = ['art', 'ayah', 'names', 'calendar', 'ayah'] as const;
export type AmbientKind = (typeof ROTATION)[number];

export const SLOT_MINUTES = 12;
export const CHROME_SHIFT_PX = 12;
export const CHROME_SHIFT_MINUTES = 15;
/** The display dims after this long without a press on the remote. */
export const SAFE_MODE_AFTER_MINUTES = 120;

const UNATTENDED_DIM = 0.35;
const DEEP_NIGHT_DIM = 0.2;
const DEEP_NIGHT_AFTER_MS = 120 * MINUTE_MS;
const DEEP_NIGHT_BEFORE_END_MS = 30 * MINUTE_MS;

/** Slots begin by the clock on the wall. */
export const rotationSlot = (date: Date): number =>
  Math.floor((Number(date) / MINUTE_MS - date.getTimezoneOffset()) / SLOT_MINUTES);

export function ambientKind(slot: number, available: readonly AmbientKind[], offset = 0): AmbientKind {
  const shown = ROTATION.map((kind) => (kind === 'names' && !available.includes(kind) ? 'art' : kind)).filter(
    (kind) => available.includes(kind),
  );
  return shown[mod(slot + offset, shown.length)] ?? 'art';
}

/** Moves fixed parts a little now and then, so that they don't burn in. */
export function chromeShift(date: Date): { x: number; y: number } {
  const step = Math.floor(Number(date) / (CHROME_SHIFT_MINUTES * MINUTE_MS));
  const shift = (seed: number) => {
    const chance = Math.sin(seed * 12.9898 + 78.233) * 43_758.5453;
    return Math.round((2 * (chance - Math.floor(chance)) - 1) * CHROME_SHIFT_PX) || 0;
  };
  return { x: shift(step), y: shift(step + 1000) };
}

export function dimming(
  { at, qiyamEligible, previous, night }: PrayerContext,
  since: Date,
  safeModeAllowed = true,
): { level: number; safeMode: boolean } {
  const unattended = Number(at) - Number(since);
  const safeMode = safeModeAllowed && unattended >= SAFE_MODE_AFTER_MINUTES * MINUTE_MS;
  const deepNight =
    qiyamEligible &&
    Number(at) - Number(previous.start) >= DEEP_NIGHT_AFTER_MS &&
    Number(night.end) - Number(at) > DEEP_NIGHT_BEFORE_END_MS;
  return { level: safeMode ? UNATTENDED_DIM : deepNight ? DEEP_NIGHT_DIM : 0, safeMode };
}

/** The opacity of a black veil over the picture, at a brightness in %. */
export function sceneDimLevel(level: number, brightness: number): number {
  const light = ((1 - level) * Math.min(100, Math.max(0, brightness))) / 100;
  return Math.round((1 - light) * 1000) / 1000;
}
