import { useEffect } from 'react';
import { log } from '@/core/document/log';
import { masjidSync } from '@/core/masjid/sync';
import { lookPlaceZones, placeZoneToFill, withMasjidZoneFilled } from '@/core/places/zone-fill';
import type { GeoPoint } from '@/core/prayer/geo';
import { openCities } from '@/src/places/cities';
import { settings } from '@/src/state/settings';
import { useEveryMinute } from '@/src/ui/clock';
import { lookupSite } from './lookup';

const sync = masjidSync(lookupSite);
/** Lets the screens load first after the start. */
const START_DELAY_MS = 1500;

/** Keeps the timetables of the followed masjids fresh, and the user's own on its clock. */
export function MasjidSync() {
  useEveryMinute(async (now) => {
    const change = await sync.tick(settings.read(), now);
    if (change) settings.update(change);
  });

  const place = settings.use(({ masjid }) => (masjid.zone ? null : masjid.place));
  useEffect(() => {
    if (!place) return;
    const fill = () => fillZone(place).catch((error) => log('masjid-zone-failed', error));
    const timer = setTimeout(fill, START_DELAY_MS);
    return () => clearTimeout(timer);
  }, [place]);
  return null;
}

/** The user's own zone where it has the masjid's clock, else that of the nearest city. */
async function fillZone(place: GeoPoint) {
  const now = new Date();
  const listed = lookPlaceZones(await openCities(), place, now);
  settings.update((latest) =>
    withMasjidZoneFilled(latest, place, placeZoneToFill(latest.location.zone ?? '', listed, now)),
  );
}
