import { reloadAppAsync, requireOptionalNativeModule } from 'expo';
import { getCalendars } from 'expo-localization';
import { log } from '@/core/document/log';
import { isDateZoneStale } from '@/core/prayer/civil-date';
import { onForeground } from './app-state';
import { whenAllFinished } from './unfinished';

/** Null as long as `modules/` has no such module. */
const zoneModule = requireOptionalNativeModule<{ resetTimezoneCache?: () => boolean }>('VelmoZone');

/** The phone's setting for 24-hour time, which may differ from its language's habit. Null if unknown. */
export function uses24HourClock(): boolean | null {
  try {
    return getCalendars()[0]?.uses24hourClock ?? null;
  } catch {
    return null;
  }
}

/**
 * Makes JavaScript's dates follow the phone into another time zone, since the engine keeps the one it started in. If
 * that isn't possible it restarts the app: prayer times would be hours off.
 */
export function resetDateZone(): boolean {
  try {
    const done = zoneModule?.resetTimezoneCache?.() === true;
    log('zone-date-reset', { done, module: zoneModule !== null, offset: new Date().getTimezoneOffset() });
    if (!done && isDateZoneStale(new Date())) void whenAllFinished().then(restart);
    return done;
  } catch (error) {
    log('zone-date-reset-error', error);
    return false;
  }
}

/** While the phone runs the app for a widget or a notice alone, it can't restart. It then does so once it is opened. */
async function restart() {
  try {
    await reloadAppAsync('another time zone');
  } catch {
    const stop = onForeground((active) => {
      if (!active) return;
      stop();
      resetDateZone();
    });
  }
}
