import MiniSearch from 'minisearch';
import { searchCities } from '../core/places/cities';
import { CITIES as index } from '../core/places/sample';
import { figure, quickest } from './figure';

const library = new MiniSearch({ fields: ['name', 'region', 'country'] });
library.addAll(index.data.cities.map(([name, region, country], id) => ({ id, name, region, country })));

for (const query of ['s', 'san', 'san jose ca', 'r', 'reykjavik']) {
  const general = 1000 * quickest(() => library.search(query, { prefix: true, combineWith: 'AND' }));
  figure(
    `"${query}" typed into the city search`,
    1000 * quickest(() => searchCities(index, query, 50)),
    'µs',
    Math.round(general),
  );
}
