import { reloadAppAsync, requireOptionalNativeModule } from 'expo';
import { getCalendars } from 'expo-localization';
import { log } from '@/core/document/log';
import { isDateZoneStale } from '@/core/prayer/civil-date';
import { isInForeground, onForeground } from './app-state';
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

/**
 * In the background, waits until the app is opened. React Native would take an app that restarts there for an open one,
 * and not tell it when the user comes back: it would still show the time of the restart. Without a screen it can't restart.
 */
async function restart() {
  if (isInForeground()) return reloadAppAsync('another time zone');
  const stop = onForeground((active) => {
    if (!active) return;
    stop();
    resetDateZone();
  });
}
