import { readFile } from 'node:fs/promises';
import { type CityIndex, cityLabel, indexCities, searchCities } from '@/core/places/cities';
import type { Service } from './service';

const MOST = 6;

/** Completes a typed address by the cities that its last part may mean. It knows no streets: they stay as typed. */
export function addresses(cities: string): Service {
  let index: Promise<CityIndex> | undefined;
  return async (_, { pathname, searchParams }) => {
    if (pathname !== '/v1/suggest') return null;
    index ??= readFile(cities, 'utf8').then((text) => indexCities(JSON.parse(text)));
    const parts = (searchParams.get('q') ?? '').split(',').map((part) => part.trim());
    const suggestions = searchCities(await index, parts.pop() ?? '', MOST).map((found) => ({
      label: [...parts, cityLabel(found)].join(', '),
    }));
    return Response.json({ suggestions, attribution: 'Places: GeoNames' });
  };
}
