import MiniSearch from 'minisearch';
import { cityIndex, searchCities } from '../core/places/cities';
import { figure } from './figure';

const index = cityIndex();
const library = new MiniSearch({ fields: ['name', 'region', 'country'] });
library.addAll(index.data.cities.map(([name, region, country], id) => ({ id, name, region, country })));

/** Microseconds of the quickest run; other work on the machine only ever adds time. */
function quickest(run: () => void): number {
  const spans = Array.from({ length: 30 }, () => {
    const start = performance.now();
    run();
    return performance.now() - start;
  });
  return Math.min(...spans) * 1000;
}

for (const query of ['s', 'san', 'san jose ca', 'r', 'reykjavik']) {
  const general = quickest(() => library.search(query, { prefix: true, combineWith: 'AND' }));
  figure(
    `"${query}" typed into the city search`,
    quickest(() => searchCities(index, query, 50)),
    'µs',
    Math.round(general),
  );
}
