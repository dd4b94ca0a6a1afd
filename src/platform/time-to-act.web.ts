import { LONGER, type TimeToAct } from './time-to-act.types';

/** Set by `setUpPointer` while the user presses keys. */
const usesKeys = () => document.documentElement.hasAttribute('data-keys');

export const timeToAct = ((ms) => (usesKeys() ? LONGER * ms : ms)) satisfies TimeToAct;
