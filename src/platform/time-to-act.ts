import { hasScreenReader } from './screen-reader';
import { LONGER, type TimeToAct } from './time-to-act.types';

export const timeToAct = ((ms) => (hasScreenReader() ? LONGER * ms : ms)) satisfies TimeToAct;
