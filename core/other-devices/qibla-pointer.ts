import { normalizeDegrees } from '@/core/prayer/geo';

/** Where the qibla lies from where the phone points, for a pointer instead of a dial that turns. */
export const qiblaFromHeading = (bearing: number, heading: number) => normalizeDegrees(bearing - heading);
