export const location = {
  'location.current': 'Current: {label}',
  'location.denied':
    'Location permission is off. Search for your city instead, or allow location in Settings.',
  'location.failed': 'Your location could not be found. Search for your city instead.',
  'location.finding': 'Finding your location…',
  'location.following': 'Following your location · {label}',
  'location.near': 'Near {place}',
  'location.orSearch': 'Or choose a city to keep',
  'location.search': 'Search for a city',
  'location.suggested': 'Largest cities in your time zone',
  'location.title': 'Location',
} as const;
