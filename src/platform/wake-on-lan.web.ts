import type { WakeOnLan } from './wake-on-lan.types';

/** Browsers can't send broadcasts. */
export const wakeOnLan: WakeOnLan | null = null;
