import { type ComponentType, createContext } from 'react';
import type { CivilDate } from '@/core/prayer/civil-date';

/** The sheet that opens on the calendar's screen for a day whose fast is counted. The companion provides it. */
export const DaySheet = createContext<ComponentType<{ day: CivilDate; onClose: () => void }> | null>(null);
