import * as v from 'valibot';
import type { Settings } from '@/core/document/document';
import type { EditableDocument } from '@/core/document/stored-document';
import { ADHAN_SOUNDS } from '@/core/document/terms';
import type { PlannedNotice } from '@/core/notices/notices';
import { MINUTE_MS } from '@/core/numbers';
import { placeDateAt } from '@/core/prayer/civil-date';
import type { AdhanEvent } from '@/core/prayer/context';
import { distanceKm } from '@/core/prayer/geo';
import type { FardPrayer } from '@/core/prayer/terms';
import { FiredLedger } from './ledger';
import type { AdhanPlanInput } from './plan';
import { adhanSoundAt } from './sound';

// The adhans that the phone was asked to sound, and those that have sounded since.

export const armedAdhan = v.object({
  key: v.string(),
  at: v.number(),
  sound: v.picklist(ADHAN_SOUNDS),
  lat: v.number(),
  lng: v.number(),
});

/** An adhan that the phone was asked to sound at an instant, and the place whose prayer it is. */
export type ArmedAdhan = v.InferOutput<typeof armedAdhan>;

/** Nobody travels farther than this while the sun sets, except by plane. */
const SAME_PLACE_KM = 100;

/**
 * Stores the adhans that have sounded. Returns a function that tells whether an adhan was among them, also if a longer
 * delay or another calculation would repeat it. After a flight to the west the same prayer of the same date comes
 * again, and may sound again.
 */
export function rememberCalls(
  played: EditableDocument<readonly string[]>,
  fired: readonly ArmedAdhan[],
  now: Date,
  location: Settings['location'],
): (event: AdhanEvent) => boolean {
  const ledger = new FiredLedger(played);
  const today = placeDateAt(now, location.zone ?? '');
  for (const { key, at, lat, lng } of fired) ledger.add([key, at, lat, lng].join(':'), today);
  // Forgets adhans from the future: the phone's clock was wrong then.
  ledger.forget((call) => !(readCall(call).at <= Number(now)));
  const calls = ledger.all().map(readCall);
  return (event) =>
    calls.some((call) => call.key === event.key && distanceKm(call, location) < SAME_PLACE_KM);
}

/** Whether a notice that begins to sound now is one of these adhans. */
export const isAdhanCall = (armed: readonly ArmedAdhan[], now: number): boolean =>
  armed.some(({ at, sound }) => sound === 'adhan' && at <= now && now < at + MINUTE_MS);

/** How late Android may bring a notice, with exact alarms and without. */
export const LATE_MS = { exact: 10 * MINUTE_MS, inexact: 65 * MINUTE_MS };
/** An adhan that is due this soon would be over before it could be scheduled again. */
const SOON_MS = 2000;

/** The pending adhans that are about to sound, or late. They mustn't be touched as long as they are still wanted. */
export function adhansDueNow(
  pending: readonly ArmedAdhan[],
  planned: readonly PlannedNotice[],
  { settings, device, now, exact }: Pick<AdhanPlanInput, 'settings' | 'device' | 'now'> & { exact: boolean },
): ArmedAdhan[] {
  const { location, adhan } = settings;
  return pending.filter((armed) => {
    const { key, at, sound } = armed;
    const prayer = readCall(key).prayer as FardPrayer;
    const plannedAt = Number(planned.find(({ id }) => id === key)?.at ?? at);
    return (
      at > Number(now) - LATE_MS[exact ? 'exact' : 'inexact'] &&
      at <= Number(now) + SOON_MS &&
      at === plannedAt &&
      adhan.enabled[prayer] &&
      // The quiet span that silenced it may be over by now, and no longer stored.
      (sound === 'silent' || adhanSoundAt(settings, device, { prayer, at: new Date(at) }) === sound) &&
      distanceKm(armed, location) < SAME_PLACE_KM
    );
  });
}

function readCall(text: string) {
  const [date, prayer, ...numbers] = text.split(':');
  const [at, lat, lng] = numbers.map(Number);
  return { key: `${date}:${prayer}`, prayer, at, lat, lng };
}
