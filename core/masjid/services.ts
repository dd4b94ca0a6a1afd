import type { DirectoryMasjid } from './directory';
import { type Facility, facilitiesOf } from './facilities';

type Service = Facility | 'jumuah';

/** What a masjid offers, as its page groups it. */
const GROUPS = {
  prayer: ['jumuah', 'janazah'],
  building: ['sisters', 'wudu', 'parking', 'wheelchair', 'elevator', 'accessibleWashroom'],
  learning: ['weekendSchool', 'hifz'],
  community: ['nikah', 'foodPantry', 'counselling'],
} satisfies Record<string, Service[]>;
type Group = keyof typeof GROUPS;

export function masjidServiceGroups({ facilities, jumuah }: DirectoryMasjid) {
  const offered: Service[] = [
    ...facilitiesOf(facilities),
    ...(jumuah.length > 0 ? (['jumuah'] as const) : []),
  ];
  return (Object.keys(GROUPS) as Group[])
    .map((group) => ({
      group,
      items: (GROUPS[group] as readonly Service[]).filter((item) => offered.includes(item)),
    }))
    .filter(({ items }) => items.length > 0);
}
