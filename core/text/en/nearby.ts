export const nearby = {
  'nearby.here': 'You’re in {place}',
} as const;
