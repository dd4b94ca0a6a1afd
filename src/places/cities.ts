import { type CityIndex, indexCities } from '@/core/places/cities';
import { openDocument, readDocument } from '@/src/platform/documents';

let index: CityIndex | undefined;

/** The app's own list of the world's cities. Where it can't be loaded now, it is empty until the next call. */
export async function openCities(): Promise<CityIndex> {
  if (!index) {
    await openDocument('cities');
    const list = readDocument('cities');
    if (!list) return indexCities({ tz: [], oldNames: {}, cities: [] });
    index = indexCities(list);
  }
  return index;
}
