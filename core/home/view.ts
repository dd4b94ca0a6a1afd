import { inRamadan } from '@/core/companion/ramadan';
import type { Settings } from '@/core/document/document';
import type { DeviceRecords } from '@/core/document/records';
import type { PrayerContext } from '@/core/prayer/context';
import type { I18n } from '@/core/text/i18n';
import { type HomeDay, homeDay } from './day';
import { type HomeHero, prayerHero } from './hero';
import { type RailView, railView } from './rail-view';
import { ramadanHero } from './ramadan-hero';

/** What the home says of the day's prayers at this minute. */
export type HomeView = {
  day: HomeDay;
  hero: HomeHero;
  rail: RailView;
  /** The ground is darker in the last ten nights of Ramadan. */
  dim: boolean;
};

type HomeViewOptions = {
  device?: DeviceRecords | null;
  /** The user doesn't fast at present, so the home shows no iftar or suhoor. */
  fastPaused?: boolean;
  lastTenNight?: boolean;
};

export function homeView(
  context: PrayerContext,
  settings: Settings,
  i18n: I18n,
  { device, fastPaused = false, lastTenNight = false }: HomeViewOptions = {},
): HomeView {
  const { at, today } = context;
  const day = homeDay(context, settings);
  const input = { context, day, settings, i18n, device };
  return {
    day,
    hero: (fastPaused ? null : ramadanHero(input)) ?? prayerHero(input),
    rail: railView(context, day, settings, i18n, !fastPaused && inRamadan(at, settings)),
    dim: lastTenNight && (at >= today.maghrib || at < today.fajr),
  };
}
