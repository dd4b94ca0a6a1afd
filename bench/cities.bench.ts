import { searchCities } from '../core/places/cities';
import { CITIES as index } from '../core/places/sample';
import { figure, quickest } from './figure';

for (const query of ['s', 'san', 'san jose ca', 'r', 'reykjavik']) {
  const took = quickest(() => searchCities(index, query, 50));
  figure(`"${query}" typed into the city search`, 1000 * took, 'µs', 5000);
}
