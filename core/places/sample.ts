import { type CityList, indexCities } from './cities';

/** The app's own list of the world's cities, for tests. */
export const CITIES = indexCities(require('../../data/built/cities.json') as CityList);
