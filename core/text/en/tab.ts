export const tab = {
  'tab.home': 'Home',
  'tab.masjid': 'Masjid',
  'tab.qibla': 'Qibla',
  'tab.quran': 'Qur’an',
  'tab.settings': 'Settings',
} as const;
