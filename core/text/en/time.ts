// Choosing a time, and the prayer times on a TV.

export const time = {
  'time.hour': 'Hour',
  'time.minute': 'Minutes',
  'times.begins': 'Begins',
  'times.dateLine': '{hijri} · {date}',
  'times.iqamah': 'Iqamah',
  'times.meta': '{location} · {method} · {school}',
  'times.qiyamLabel': 'Qiyam (preferred)',
  'times.tag.in': 'IN {duration}',
  'times.tag.lastThird': 'LAST THIRD',
  'times.tag.lastThirdNow': 'NOW · LAST THIRD',
  'times.tag.now': 'NOW',
  'times.tag.tomorrow': 'TOMORROW',
} as const;
