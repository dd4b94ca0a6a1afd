// Shown instead of prayer times while there is no place.

export const today = {
  'today.chooseCity': 'Choose city',
  'today.setLocation': 'Set your location',
  'today.setLocation.help': 'Velmo needs your city to calculate prayer times. It stays on your device.',
} as const;
