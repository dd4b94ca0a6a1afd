/** What a masjid can offer. The directory writes one letter for each. */
export const FACILITIES = [
  { key: 'sisters', letter: 's' },
  { key: 'wheelchair', letter: 'r' },
  { key: 'elevator', letter: 'e' },
  { key: 'accessibleWashroom', letter: 'a' },
  { key: 'parking', letter: 'p' },
  { key: 'wudu', letter: 'w' },
  { key: 'weekendSchool', letter: 'k' },
  { key: 'hifz', letter: 'h' },
  { key: 'janazah', letter: 'j' },
  { key: 'nikah', letter: 'n' },
  { key: 'foodPantry', letter: 'f' },
  { key: 'counselling', letter: 'c' },
] as const;
export type Facility = (typeof FACILITIES)[number]['key'];

/** The facilities behind a masjid's letters, in the order of the table. */
export const facilitiesOf = (letters: string): Facility[] =>
  FACILITIES.filter(({ letter }) => letters.includes(letter)).map(({ key }) => key);

export const facilityLetters = (keys: readonly Facility[]): string =>
  FACILITIES.filter(({ key }) => keys.includes(key))
    .map(({ letter }) => letter)
    .join('');
