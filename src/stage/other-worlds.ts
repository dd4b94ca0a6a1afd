import { CalendarHolder, CalendarSky, CalendarWorld } from './calendar/CalendarWorld';
import { NamesGround, NamesWorld } from './names/NamesWorld';
import type { Worlds } from './worlds';

/** The worlds beside that of the prayer. */
export const OTHER_WORLDS: Worlds = {
  names: { Ground: NamesGround, Words: NamesWorld, lively: true },
  calendar: { Ground: CalendarSky, Words: CalendarWorld, Around: CalendarHolder },
};
