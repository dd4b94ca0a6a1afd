// Says where the user is while they are away from their masjid.

export const nearby = {
  'nearby.here': 'You’re in {place}',
} as const;
