export const mode = {
  'mode.adhan': 'Adhan',
  'mode.arafah': 'Arafah',
  'mode.calendarScreen': 'Calendar',
  'mode.dhulHijjah': 'Dhu al-Hijjah',
  'mode.eid': 'Eid Mode',
  'mode.fasting': 'Fasting',
  'mode.jumuah': "Jumu'ah Mode",
  'mode.ramadan': 'Ramadan Mode',
} as const;
