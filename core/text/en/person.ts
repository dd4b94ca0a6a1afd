export const person = {
  'person.saveFailed': 'Couldn’t save that on this phone. Nothing was changed.',
} as const;
