// What the app says and asks after a journey.

export const travel = {
  'travel.moved.body': 'Velmo moved them when you opened it. Until then the adhan was still {city}’s.',
  'travel.moved.body.plain':
    'Velmo moved them when you opened it. Until then the adhan was still for the place before.',
  'travel.moved.chip': 'Times moved to {city}',
  'travel.moved.chip.plain': 'Prayer times moved',
  'travel.moved.closed': 'Also when Velmo is closed',
  'travel.moved.closedBody':
    'Velmo can also move them while it is closed, when this phone has travelled more than 20 km. Your location stays on this phone.',
  'travel.moved.done': 'On. Velmo follows this phone also while it is closed.',
  'travel.moved.fine': 'Asked once. The switch stays in Settings → Place and prayer times.',
  'travel.moved.later': 'Not now',
  'travel.moved.title': 'Prayer times moved to {city}',
  'travel.moved.title.plain': 'Prayer times moved to where you are',
  'travel.still.ahead': '{span} ahead of {city}',
  'travel.still.ahead.plain': '{span} ahead of that place',
  'travel.still.anHour': 'an hour',
  'travel.still.behind': '{span} behind {city}',
  'travel.still.behind.plain': '{span} behind that place',
  'travel.still.body': 'Its clock has moved to another time zone, and the prayer times are still {city}’s.',
  'travel.still.body.plain':
    'Its clock has moved to another time zone, and the prayer times are still for the place you set.',
  'travel.still.chip': 'Still in {city}?',
  'travel.still.chip.plain': 'Has this phone travelled?',
  'travel.still.clock': 'This phone’s clock',
  'travel.still.fine':
    'Use where I am turns on Follow my location, so the times move with this phone whenever Velmo is open. Keep {city}: Velmo asks again only if the clock changes zone again.',
  'travel.still.fine.plain':
    'Use where I am turns on Follow my location, so the times move with this phone whenever Velmo is open. Keep this place: Velmo asks again only if the clock changes zone again.',
  'travel.still.keep': 'Keep {city}',
  'travel.still.keep.plain': 'Keep this place',
  'travel.still.kept': 'Kept {city}',
  'travel.still.kept.plain': 'Kept this place',
  'travel.still.prayer': '{city}’s {prayer}',
  'travel.still.prayer.note': 'on this phone’s clock',
  'travel.still.prayer.plain': '{prayer} there',
  'travel.still.same':
    'This phone is still near {city}. From now on the times move with it whenever Velmo is open.',
  'travel.still.same.plain':
    'This phone is still near the place you set. From now on the times move with it whenever Velmo is open.',
  'travel.still.span': '{hours} {minutes}',
  'travel.still.title': 'Has this phone travelled?',
  'travel.still.use': 'Use where I am',
} as const;
