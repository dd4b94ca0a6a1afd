import { fold } from '@/core/text/fold';
import { type CityIndex, type ListedCity, searchCities } from './cities';
import { listedName, withoutArticle } from './other-names';

/**
 * Finds the cities for a typed text: first the one that is known by another name, then those whose names begin with
 * it. Only if there are none, it guesses what was meant.
 */
export function findCities(index: CityIndex, text: string, limit: number): ListedCity[] {
  const named = cityNamed(index, text);
  const found = searchCities(index, text, limit);
  if (!named) return found.length > 0 ? found : guessCities(index, text, limit);
  return [named, ...found.filter(({ lat, lng }) => lat !== named.lat || lng !== named.lng)].slice(0, limit);
}

function cityNamed(index: CityIndex, text: string): ListedCity | undefined {
  const name = listedName(text);
  return name ? searchCities(index, name, 1)[0] : undefined;
}

/** Allows a typing error or two, or a country written out behind the city, as in "karachi pakistan". */
function guessCities(index: CityIndex, text: string, limit: number): ListedCity[] {
  const typed = withoutArticle(fold(text));
  const near = nearSpelling(index, typed);
  if (near) return searchCities(index, near, limit).filter(({ name }) => fold(name) === near);
  const withoutLast = typed.split(' ').slice(0, -1).join(' ');
  return withoutLast.length < WORD_LENGTH_MIN ? [] : findCities(index, withoutLast, limit);
}

/** Shorter words don't mean a city by themselves. */
const WORD_LENGTH_MIN = 3;
/** In a short name, one letter makes another word: only a large city is worth the guess. */
const SHORT_NAME_LENGTH = 7;
const KNOWN_POPULATION = 50_000;

/** The name with the fewest errors between; of several, that of the largest city. */
function nearSpelling({ folded, cities }: CityIndex, typed: string): string | undefined {
  const short = typed.length < SHORT_NAME_LENGTH;
  let allowed = typed.length < 4 ? 0 : short ? 1 : 2;
  let nearest: string | undefined;
  for (const [at, name] of folded.entries()) {
    if (allowed === 0 || (short && cities[at][6] < KNOWN_POPULATION)) break;
    if (name[0] !== typed[0] || Math.abs(name.length - typed.length) > allowed) continue;
    const errors = errorsBetween(name, typed);
    if (errors > allowed) continue;
    nearest = name;
    allowed = errors - 1;
  }
  return nearest;
}

/** Counts the letters left out, added, mistaken, or swapped with their neighbour. */
function errorsBetween(a: string, b: string): number {
  let before: number[] = [];
  let last = Array.from({ length: b.length + 1 }, (_, at) => at);
  for (let i = 1; i <= a.length; i++) {
    const row = [i];
    for (let j = 1; j <= b.length; j++) {
      const same = a[i - 1] === b[j - 1];
      row[j] = Math.min(last[j] + 1, row[j - 1] + 1, last[j - 1] + (same ? 0 : 1));
      if (i > 1 && j > 1 && a[i - 1] === b[j - 2] && a[i - 2] === b[j - 1]) {
        row[j] = Math.min(row[j], before[j - 2] + 1);
      }
    }
    before = last;
    last = row;
  }
  return last[b.length];
}
