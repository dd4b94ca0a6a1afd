export const prayer = {
  'prayer.asr': 'Asr',
  'prayer.dhuhr': 'Dhuhr',
  'prayer.fajr': 'Fajr',
  'prayer.isha': 'Isha',
  'prayer.maghrib': 'Maghrib',
  'prayer.qiyam': 'Qiyam',
  'prayer.sunrise': 'Sunrise',
} as const;
