import { AyahSky, AyahWorld } from './AyahWorld';
import { CalendarProvider, CalendarSky, CalendarWorld } from './calendar/CalendarWorld';
import { FalakGround } from './falak/FalakGround';
import { FalakProvider } from './falak/FalakProvider';
import { FalakWorld } from './falak/FalakWorld';
import { NamesGround, NamesWorld } from './names/NamesWorld';
import { SeasonSky, SeasonWorld } from './SeasonWorld';
import type { Worlds } from './worlds';

/** The worlds beside that of the prayer. */
export const OTHER_WORLDS: Worlds = {
  season: { Ground: SeasonSky, Words: SeasonWorld },
  ayah: { Ground: AyahSky, Words: AyahWorld },
  names: { Ground: NamesGround, Words: NamesWorld, isAnimated: true },
  falak: { Ground: FalakGround, Words: FalakWorld, Provider: FalakProvider },
  calendar: { Ground: CalendarSky, Words: CalendarWorld, Provider: CalendarProvider },
};
