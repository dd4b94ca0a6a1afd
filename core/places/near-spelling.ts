import { type CityIndex, type ListedCity, searchCities } from '@/core/places/cities';
import { fold } from '@/core/text/fold';

/** What the list calls them in English only. */
const OTHER_NAMES: Partial<Record<string, string>> = {
  makkah: 'Mecca',
  makka: 'Mecca',
  'al quds': 'Jerusalem',
};

/**
 * What was probably meant by a text that finds no city: another name of it, a typing error or two, or a country
 * written out behind the city, as in "karachi pakistan".
 */
export function guessCities(index: CityIndex, text: string, limit: number): ListedCity[] {
  const typed = fold(text);
  const other = OTHER_NAMES[typed];
  if (other) return searchCities(index, other, limit);
  const near = nearSpelling(index, typed);
  if (near) return searchCities(index, near, limit).filter(({ name }) => fold(name) === near);
  const withoutLast = typed.split(' ').slice(0, -1).join(' ');
  if (!withoutLast) return [];
  const found = searchCities(index, withoutLast, limit);
  return found.length > 0 ? found : guessCities(index, withoutLast, limit);
}

/** The name with the fewest errors between; of several, that of the largest city. */
function nearSpelling({ folded }: CityIndex, typed: string): string | undefined {
  let allowed = typed.length < 4 ? 0 : typed.length < 7 ? 1 : 2;
  let nearest: string | undefined;
  for (const name of folded) {
    if (allowed === 0) break;
    if (name[0] !== typed[0] || Math.abs(name.length - typed.length) > allowed) continue;
    const errors = errorsBetween(name, typed);
    if (errors > allowed) continue;
    nearest = name;
    allowed = errors - 1;
  }
  return nearest;
}

/** Letters left out, added, mistaken, or changed for their neighbour. */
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
