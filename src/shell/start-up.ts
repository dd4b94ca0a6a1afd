import { installCrashRecorder } from '@/core/settings/crash';
import { crashes } from '@/src/platform/crashes';
import { resetDateZone } from '@/src/platform/device-clock';
import { settlePointer } from '@/src/platform/pointer';
import { setDateZoneReset } from '@/src/shell/phone-clock';

installCrashRecorder(crashes);
settlePointer();
setDateZoneReset(resetDateZone);
