import { requireOptionalNativeModule } from 'expo';
import { installCrashRecorder } from '@/core/settings/crash';
import { log } from '@/core/settings/log';
import { crashes } from '@/src/platform/crashes';
import { settlePointer } from '@/src/platform/pointer';
import { setDateZoneReset } from '@/src/shell/phone-clock';

installCrashRecorder(crashes);
settlePointer();

/** Makes the script engine forget the zone that it started in; only the phone can. */
const zones = requireOptionalNativeModule<{ resetTimezoneCache: () => boolean }>('VelmoZone');
setDateZoneReset(() => {
  const done = zones?.resetTimezoneCache() === true;
  log('zone-date-reset', { done, module: zones !== null, offset: -new Date().getTimezoneOffset() });
  return done;
});
