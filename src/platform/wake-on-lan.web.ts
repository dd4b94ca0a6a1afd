import type { WakeOnLan } from './wake-on-lan.types';

/** A browser sends nothing to a whole network. */
export const wakeOnLan: WakeOnLan | null = null;
