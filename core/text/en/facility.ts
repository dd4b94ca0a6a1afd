// What a masjid offers.

export const facility = {
  'facility.accessibleWashroom': 'Accessible washroom',
  'facility.counselling': 'Counselling',
  'facility.elevator': 'Elevator',
  'facility.foodPantry': 'Food pantry',
  'facility.hifz': 'Hifz',
  'facility.janazah': 'Janazah',
  'facility.nikah': 'Nikah',
  'facility.parking': 'Parking',
  'facility.sisters': 'Sisters’ area',
  'facility.weekendSchool': 'Weekend school',
  'facility.wheelchair': 'Wheelchair access',
  'facility.wudu': 'Wudu',
} as const;
