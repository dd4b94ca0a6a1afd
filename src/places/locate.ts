import type { Location, Settings } from '@/core/document/document';
import { MINUTE_MS, SECOND_MS } from '@/core/numbers';
import { FOLLOW_KM, type Move, movedTo, nameForFix } from '@/core/places/naming';
import { keepsClockOf } from '@/core/places/travel';
import { distanceKm, type GeoPoint } from '@/core/prayer/geo';
import type { I18n } from '@/core/text/i18n';
import { location } from '@/src/platform/location';
import { phoneZoneName } from '@/src/state/phone-clock';
import { openCities } from './cities';

const FRESH_WITHIN_MS = 15 * SECOND_MS;
const OLD_FIX_MS = 30 * MINUTE_MS;
/** The phone's geocoder asks the network, and without one it may take a minute to give up. */
const NAMED_WITHIN_MS = 10 * SECOND_MS;

/**
 * The phone's position, if that is allowed already: never asks the user. Prefers a position that the phone knows
 * anyway.
 */
export async function quietFix(
  maxAgeMs = 15 * MINUTE_MS,
  withinMs = FRESH_WITHIN_MS,
): Promise<GeoPoint | null> {
  const { granted } = await location.permission();
  if (!granted) return null;
  return (await lastFix(maxAgeMs)) ?? freshFix(false, withinMs);
}

/** The phone's position, after the user has pressed a button for it. May ask for permission. */
export async function requestFix(withinMs?: number): Promise<GeoPoint | 'denied' | 'nofix'> {
  const { granted } = await location.askPermission();
  if (!granted) return 'denied';
  return (await freshFix(true, withinMs)) ?? (await lastFix(OLD_FIX_MS)) ?? 'nofix';
}

export type LocateOutcome = { kind: 'denied' | 'nofix' | 'same' } | { kind: 'moved'; move: Move };

/** Finds out whether the phone has left its place. The caller saves the move by `withPlaceOf`, and then records it. */
export async function locateNow(settings: Settings, i18n: I18n): Promise<LocateOutcome> {
  const fix = await requestFix(FRESH_WITHIN_MS);
  if (typeof fix === 'string') return { kind: fix };
  const move = await moveTo(fix, settings, i18n);
  return move ? { kind: 'moved', move } : { kind: 'same' };
}

/** The same without asking for permission. Null if nothing has changed, or if the phone doesn't say where it is. */
export async function followedMove(settings: Settings, i18n: I18n): Promise<Move | null> {
  const fix = await quietFix();
  return fix && ((await moveTo(fix, settings, i18n)) ?? intoPhoneZone(settings.location));
}

/** After a flight the phone may learn its new zone only when the place has moved already. */
function intoPhoneZone(location: Location): Move | null {
  const zone = phoneZoneName();
  const isBehind = zone && location.zone && !keepsClockOf(zone, [location.zone], new Date());
  return isBehind ? { location: { ...location, zone }, method: null } : null;
}

/** What the point is called, with the phone's geocoder for places far from any listed city. */
export const nameOfFix = async (fix: GeoPoint, i18n: I18n) =>
  nameForFix(await openCities(), fix, i18n, (point) => within(NAMED_WITHIN_MS, location.namesAt(point)));

async function moveTo(fix: GeoPoint, settings: Settings, i18n: I18n): Promise<Move | null> {
  if (distanceKm(settings.location, fix) <= FOLLOW_KM) return null;
  return movedTo(await openCities(), settings, fix, await nameOfFix(fix, i18n), phoneZoneName());
}

const lastFix = (maxAgeMs: number) => location.lastKnown(maxAgeMs).catch(() => null);

/** Without a limit, waits as long as the phone takes. */
function freshFix(ask: boolean, withinMs?: number): Promise<GeoPoint | null> {
  const fix = location.current(ask).catch(() => null);
  return withinMs === undefined ? fix : within(withinMs, fix);
}

/** The answer, or null if it takes longer. */
function within<Answer>(ms: number, answer: Promise<Answer>): Promise<Answer | null> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const late = new Promise<null>((resolve) => {
    timer = setTimeout(resolve, ms, null);
  });
  return Promise.race([answer, late]).finally(() => clearTimeout(timer));
}
