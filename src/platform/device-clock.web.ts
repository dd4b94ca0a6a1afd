import type * as phone from './device-clock';

/** A browser has no other choice of clock than its language's. */
export const uses24HourClock = (() => null) satisfies typeof phone.uses24HourClock;

/** A browser's dates follow the device by themselves. */
export const resetDateZone = (() => false) satisfies typeof phone.resetDateZone;
