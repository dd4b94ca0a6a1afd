import { readFile } from 'node:fs/promises';
import { type CityIndex, cityLabel, indexCities, searchCities } from '@/core/places/cities';
import type { Service } from './service';

const MOST = 6;

/** Suggests cities for the last part of a typed address. Streets stay as typed, since it doesn't know any. */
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
