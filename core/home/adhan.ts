import type { Settings } from '@/core/document/document';
import { ADHAN_SOUNDS, type AdhanSound } from '@/core/document/terms';
import { adhanSoundOf, toCalcSettings, withAdhanSound } from '@/core/document/updaters';
import { HOUR_MS } from '@/core/numbers';
import { adhanEvents, type PrayerContext, type PrayerStart } from '@/core/prayer/context';
import { type FardPrayer, type PerPrayer, perPrayer } from '@/core/prayer/terms';

/** An adhan delayed by more than this counts as called at its prayer's beginning. */
const LONGEST_DELAY_MS = 3 * HOUR_MS;

/** When the adhan of the prayer that begins at `start` is due, also if it is switched off. */
export function homeAdhanAt(prayer: FardPrayer, start: Date, settings: Settings): Date {
  const latest = new Date(Number(start) + LONGEST_DELAY_MS);
  return delayedAdhan({ prayer, start }, start, latest, settings) ?? start;
}

/** When the current prayer's adhan will sound. Null if it isn't delayed, or has sounded. */
export function pendingAdhanAt(context: PrayerContext, settings: Settings): Date | null {
  const { at, current, previous, next, fajrStillValid } = context;
  const shown = current ?? (fajrStillValid ? previous : null);
  if (!shown || !settings.adhan.enabled[shown.prayer]) return null;
  return delayedAdhan(shown, at, next.start, settings);
}

/** While the phone blocks the app's notices no adhan can sound, so each one counts as silent. */
export const silentWithoutNotifications = (settings: Settings, notificationsOn: boolean | null): Settings =>
  notificationsOn === false ? withAdhanSound(settings, 'all', 'silent') : settings;

/** The prayer's sound for today if it has one, else the one in the settings. */
export function homeSound(
  settings: Settings,
  prayer: FardPrayer,
  today: Partial<PerPrayer<string>> = {},
): AdhanSound {
  return ADHAN_SOUNDS.find((sound) => sound === today[prayer]) ?? adhanSoundOf(settings, prayer);
}

function delayedAdhan({ prayer, start }: PrayerStart, from: Date, to: Date, settings: Settings): Date | null {
  const { delayMinutes } = settings.adhan;
  if (delayMinutes[prayer] <= 0) return null;
  const adhan = { enabled: perPrayer((name) => name === prayer), delayMinutes };
  const events = adhanEvents(from, to, toCalcSettings(settings), adhan);
  return events.find((event) => Number(event.start) === Number(start))?.at ?? null;
}
