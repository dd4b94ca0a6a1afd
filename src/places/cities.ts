import { type CityIndex, type CityList, indexCities } from '@/core/places/cities';
import { openDocument, readDocument } from '@/src/platform/documents';

const NO_CITIES: CityList = { tz: [], oldNames: {}, cities: [] };
let index: CityIndex | undefined;

/** The app's own list of the world's cities. Where it can't be loaded now, it is empty until the next call. */
export async function openCities(): Promise<CityList> {
  await openDocument('cities');
  return readDocument('cities') ?? NO_CITIES;
}

/** The same list, ready to be searched. */
export async function openCityIndex(): Promise<CityIndex> {
  const list = await openCities();
  if (index?.cities !== list.cities) index = indexCities(list);
  return index;
}
