export const iqamah = {
  'iqamah.outside.after': '{time} is after {next} begins today: it is not used for {prayer}.',
  'iqamah.outside.afterEnd': '{time} is after {prayer}’s time ends today: it is not used for {prayer}.',
  'iqamah.outside.afterSunrise': '{time} is after sunrise today: it is not used for {prayer}.',
  'iqamah.outside.before': '{time} is before {prayer} begins today: it is not used for {prayer}.',
  'iqamah.outside.from': 'From {date} it falls outside {prayer}’s time and is not used.',
} as const;
