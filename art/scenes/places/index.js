// All pictures, by the ids of the app.

import { coastDomes } from './coast-domes.js';
import { cosmos } from './cosmos.js';
import { lakeMosque } from './lake-mosque.js';
import { mistyValley } from './misty-valley.js';

const lands = { 'coast-domes': coastDomes, 'lake-mosque': lakeMosque, 'misty-valley': mistyValley };

export function pictures() {
  return [
    ...Object.entries(cosmos).map(([name, picture]) => ({ name, cosmos: picture })),
    ...Object.entries(lands).flatMap(([id, place]) =>
      Object.entries(place.hours).map(([key, hour]) => ({ name: `${id}-${key}`, place, hour })),
    ),
  ];
}
