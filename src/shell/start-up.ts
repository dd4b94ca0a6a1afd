import { installCrashRecorder } from '@/core/document/crash';
import { startContentCatalog } from '@/src/content/catalog';
import { watchBrowserBack } from '@/src/platform/browser-back';
import { crashes } from '@/src/platform/crashes';
import { resetDateZone } from '@/src/platform/device-clock';
import { setUpPointer } from '@/src/platform/pointer';
import { phoneZone, setDateZoneReset } from '@/src/state/phone-clock';

// Runs before the first screen is drawn.

installCrashRecorder(crashes);
setUpPointer();
watchBrowserBack();
setDateZoneReset(resetDateZone);
phoneZone(); // remembers the zone that the dates began in, so that its first change is noticed
startContentCatalog();
