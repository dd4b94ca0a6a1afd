// Shown when something can't be saved on this phone.

export const person = {
  'person.saveFailed': 'Couldn’t save that on this phone. Nothing was changed.',
} as const;
