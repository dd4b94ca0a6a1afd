import { masjidSync } from '@/core/masjid/sync';
import { settings } from '@/src/state/settings';
import { useTick } from '@/src/ui/clock';
import { lookupSite } from './lookup';

const sync = masjidSync(lookupSite);

/** Keeps the timetables of the followed masjids fresh. */
export function MasjidSync() {
  useTick(async (now) => {
    const change = await sync.tick(settings.read(), now);
    if (change) settings.update(change);
  });
  return null;
}
