import type { Settings } from '@/core/document/document';
import { type DeviceRecords, QUIET_MAX_MS, type QuietRecord, quietAt } from '@/core/document/records';
import type { AdhanSound } from '@/core/document/terms';
import { adhanSoundOf, toCalcSettings } from '@/core/document/updaters';
import { HOUR_MS, MINUTE_MS } from '@/core/numbers';
import { addDays, placeDateAt, todayAt, zoneInstant } from '@/core/prayer/civil-date';
import { type AdhanEvent, adhanEvents } from '@/core/prayer/context';
import { dayEvents, tryCalculate } from '@/core/prayer/day';
import { type FardPrayer, type PerPrayer, perPrayer } from '@/core/prayer/terms';
import { ADHAN_RECORDINGS, recordingKind } from './recordings';

// How an adhan sounds: each prayer has its own sound, and a quiet span silences whatever falls into it.

export type QuietSpan = QuietRecord['span'];
/** "off" is a prayer without an adhan. */
export type SoundKind = AdhanSound | 'off';
type TodayAdhan = { at: Date | null; sound: SoundKind };

export function adhanSoundAt(
  settings: Pick<Settings, 'adhan'>,
  device: Pick<DeviceRecords, 'quiet'> | null,
  { prayer, at }: Pick<AdhanEvent, 'prayer' | 'at'>,
): AdhanSound {
  return device && quietAt(device, Number(at)) ? 'silent' : adhanSoundOf(settings, prayer);
}

/** The quiet span that begins now, or null if there is nothing for it to silence. */
export function quietFor(span: QuietSpan, settings: Settings, now: Date): QuietRecord | null {
  const setAt = Number(now);
  const until = {
    next: () => Number(nextAdhan(settings, now)?.at ?? 0),
    twoHours: () => setAt + 2 * HOUR_MS,
    // Ends just before fajr, whose own adhan is heard.
    untilFajr: () => (tryCalculate(() => Number(nextFajrStart(settings, now))) ?? 0) - 1,
  }[span]();
  return until > setAt && until - setAt <= QUIET_MAX_MS[span] ? { span, setAt, until } : null;
}

/** The minute to show as the end of the quiet span that is running. */
export function quietEndsAt(device: DeviceRecords, now: Date): Date | null {
  const { quiet } = device;
  if (!quiet || !quietAt(device, Number(withJustSet(device, now)))) return null;
  // The other spans end within the minute of an adhan, which is the last that they cover or the first that they don't.
  const end = quiet.span === 'twoHours' ? quiet.until : quiet.until + 1;
  return new Date(Math.ceil(end / MINUTE_MS) * MINUTE_MS);
}

export function todayAdhans(settings: Settings, device: DeviceRecords, now: Date): PerPrayer<TodayAdhan> {
  const { zone = '' } = settings.location;
  const today = placeDateAt(now, zone);
  // A delayed isha may sound after midnight and still be today's.
  const end = new Date(Number(zoneInstant(addDays(today, 1), 0, zone)) + 12 * HOUR_MS);
  const events = plannedAdhans(settings, zoneInstant(today, 0, zone), end);
  return perPrayer((prayer) => {
    if (!settings.adhan.enabled[prayer]) return { at: null, sound: 'off' };
    const event = events.find(({ key }) => key === `${today}:${prayer}`);
    return event
      ? { at: event.at, sound: adhanSoundAt(settings, device, event) }
      : { at: null, sound: adhanSoundOf(settings, prayer) };
  });
}

/** The sign beside the current or next prayer: how its adhan will sound, or how it would sound now. */
export function adhanSignAt(
  settings: Settings,
  device: DeviceRecords,
  now: Date,
  prayer: FardPrayer,
  adhanAt: Date,
): SoundKind {
  if (!settings.adhan.enabled[prayer]) return 'off';
  if (adhanAt > now) return adhanSoundAt(settings, device, { prayer, at: adhanAt });
  return adhanSoundAt(settings, device, { prayer, at: withJustSet(device, now) });
}

/** `now` may be the last whole minute: a quiet span chosen since then counts at once. */
function withJustSet({ quiet }: DeviceRecords, now: Date): Date {
  const setAt = quiet?.setAt ?? 0;
  const justSet = setAt >= Number(now) && setAt < Number(now) + MINUTE_MS;
  return justSet ? new Date(setAt + 1) : now;
}

/** How long the prayer's adhan plays on this phone. */
export const adhanRecordingMs = (prayer: FardPrayer): number =>
  ADHAN_RECORDINGS[recordingKind(prayer)].cues.at(-1)?.endMs ?? 0;

type AdhanTap = {
  prayer: FardPrayer;
  firedAt: number;
  now: number;
  sound?: AdhanSound;
  silent: boolean;
  quietNow: boolean;
};

/** A tapped notice leads to the adhan only while that would still be heard. */
export function adhanTapTarget({
  prayer,
  firedAt,
  now,
  sound,
  silent,
  quietNow,
}: AdhanTap): 'adhan' | 'home' {
  const heard = (sound ?? (silent ? 'vibrate' : 'adhan')) === 'adhan' && !quietNow;
  return heard && now >= firedAt && now - firedAt < adhanRecordingMs(prayer) ? 'adhan' : 'home';
}

/** A key that changes exactly when a quiet span is set, replaced or cleared. */
export const soundOverridesKey = (device: DeviceRecords | null): string =>
  JSON.stringify([device?.quiet ?? null]);

function nextFajrStart(settings: Settings, at: Date): Date {
  const calc = toCalcSettings(settings);
  const today = todayAt(at, settings);
  const { fajr } = dayEvents(today, calc);
  return fajr > at ? fajr : dayEvents(addDays(today, 1), calc).fajr;
}

function nextAdhan(settings: Settings, now: Date): AdhanEvent | undefined {
  const end = new Date(Number(now) + QUIET_MAX_MS.next);
  return plannedAdhans(settings, now, end).find(({ at }) => at > now);
}

const plannedAdhans = (settings: Settings, from: Date, to: Date): AdhanEvent[] =>
  settings.setupComplete ? adhanEvents(from, to, toCalcSettings(settings), settings.adhan) : [];
