import { type ComponentType, createContext } from 'react';
import type { CivilDate } from '@/core/prayer/civil-date';

/** What a counted day of Ramadan opens on the calendar's page. The companion hands it in. */
export const DaySheet = createContext<ComponentType<{ day: CivilDate; onClose: () => void }> | null>(null);
