import type * as phone from './device-clock';

/** Browsers have no such setting: their language decides. */
export const uses24HourClock = (() => null) satisfies typeof phone.uses24HourClock;

/** Not needed: a browser's dates always follow the device. */
export const resetDateZone = (() => false) satisfies typeof phone.resetDateZone;
