import { distanceKm } from '@/core/prayer/geo';
import type { METHODS, Method } from '@/core/prayer/terms';
import { fold } from '@/core/text/fold';

// Searches the app's own list of cities.

type CityRow = readonly [
  name: string,
  region: string,
  country: string,
  lat: number,
  lng: number,
  tz: number,
  population: number,
];

/** The cities, largest first, and the time zones that their rows refer to. */
export type CityList = {
  tz: readonly string[];
  /** Today's names of zones by their old ones, which some phones still report. */
  oldNames: Readonly<Record<string, string>>;
  cities: readonly CityRow[];
};

export type ListedCity = {
  name: string;
  region: string;
  country: string;
  lat: number;
  lng: number;
  tz: string;
};

/** The cities with the tables that the search needs. It takes a while to make, and the other questions do without. */
export type CityIndex = CityList & {
  folded: readonly string[];
  /** Folded region and country of every city, each word after a blank. */
  around: readonly string[];
};

const KM_PER_DEGREE = 110;

/** The countries whose masjids mostly follow a method. All others follow `mwl`. */
const METHOD_COUNTRIES: Record<Exclude<(typeof METHODS)[number], 'mwl'>, readonly string[]> = {
  isna: ['US', 'CA', 'MX'],
  ummalqura: ['SA'],
  egyptian: ['EG'],
  karachi: ['PK', 'IN', 'BD', 'AF', 'LK', 'NP'],
};

export function indexCities(list: CityList): CityIndex {
  const folded = list.cities.map((row) => fold(row[0]));
  const regions = new Map<string, string>();
  const around = list.cities.map(([, region, country]) => {
    const known = regions.get(region) ?? fold(region);
    regions.set(region, known);
    return ` ${known} ${country.toLowerCase()}`;
  });
  return { ...list, folded, around };
}

/** "Chicago, Illinois", but "Shanghai, CN" where the region only repeats the name. */
export function cityLabel({ name, region, country }: ListedCity) {
  return `${name}, ${region && fold(region) !== fold(name) ? region : country}`;
}

/**
 * Cities whose name has words beginning with the typed ones. Typed words after these may name the region or the
 * country: "san jose ca". Names that begin with the text come first, larger cities before smaller ones.
 */
export function searchCities(index: CityIndex, text: string, limit: number): ListedCity[] {
  const { folded, around, cities } = index;
  const query = fold(text).split(' ');
  const [first] = query;
  if (!first) return [];
  const starting: number[] = [];
  const inside: number[] = [];
  for (let position = 0; position < folded.length && starting.length < limit; position++) {
    const name = folded[position];
    if (!name.startsWith(first) && !name.includes(` ${first}`)) continue;
    const words = name.split(' ');
    const fitsFrom = (at: number) =>
      words[at].startsWith(first) && matchesWords(query, words.slice(at), around[position]);
    if (fitsFrom(0)) starting.push(position);
    else if (inside.length < limit && words.some((_, at) => at > 0 && fitsFrom(at))) inside.push(position);
  }
  return [...starting, ...inside].slice(0, limit).map((position) => listed(index, cities[position]));
}

/** The largest cities that keep this zone's clock. */
export function citiesInZone(list: CityList, zone: string, limit: number): ListedCity[] {
  const { tz, oldNames, cities } = list;
  const position = tz.indexOf(oldNames[zone] ?? zone);
  const found: ListedCity[] = [];
  for (const row of position < 0 ? [] : cities) {
    if (found.length >= limit) break;
    if (row[5] === position) found.push(listed(list, row));
  }
  return found;
}

export function nearestCity(list: CityList, lat: number, lng: number, radiusKm: number): ListedCity | null {
  const near = citiesWithin(list, lat, lng, radiusKm);
  const nearest = near.reduce((best, city) => (city.km <= best.km ? city : best), near[0]);
  return nearest ? listed(list, nearest.row) : null;
}

/** The time zones of the cities around a point, nearest first. */
export function zonesWithin(list: CityList, lat: number, lng: number, radiusKm: number): string[] {
  const near = citiesWithin(list, lat, lng, radiusKm).sort((a, b) => a.km - b.km);
  return [...new Set(near.map(({ row }) => list.tz[row[5]]))].filter(Boolean);
}

/** The calculation method that most masjids of a country follow. */
export function methodForCountry(country: string): Method {
  const methods = Object.keys(METHOD_COUNTRIES) as (keyof typeof METHOD_COUNTRIES)[];
  return methods.find((method) => METHOD_COUNTRIES[method].includes(country)) ?? 'mwl';
}

function listed(list: CityList, [name, region, country, lat, lng, tz]: CityRow): ListedCity {
  return { name, region, country, lat, lng, tz: list.tz[tz] ?? '' };
}

function citiesWithin({ cities }: CityList, lat: number, lng: number, radiusKm: number) {
  const band = radiusKm / KM_PER_DEGREE;
  const near: { row: CityRow; km: number }[] = [];
  for (const row of cities) {
    if (Math.abs(row[3] - lat) > band) continue;
    const km = distanceKm({ lat, lng }, { lat: row[3], lng: row[4] });
    if (km <= radiusKm) near.push({ row, km });
  }
  return near;
}

/** Whether the typed words fit a name, the last of them perhaps its region or country. */
function matchesWords(query: readonly string[], name: readonly string[], around: string) {
  const different = query.findIndex((word, i) => !name[i]?.startsWith(word));
  if (different < 0) return true;
  for (let inName = different; inName > 0; inName--) {
    if (query.slice(inName).every((word) => around.includes(` ${word}`))) return true;
  }
  return false;
}
