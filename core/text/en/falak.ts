export const falak = {
  'falak.began': 'BEGAN',
  'falak.begins': 'BEGINS',
  'falak.iqamah': 'IQAMAH',
  'falak.iqamahIn': 'Iqamah in {duration}',
  'falak.iqamahNow': 'Iqamah now',
  'falak.jumuah': 'JUMU’AH',
  'falak.jumuahIn': 'Jumu’ah in {duration}',
  'falak.jumuahNow': 'Jumu’ah now',
  'falak.next': 'NEXT',
  'falak.preview': 'Preview · {time}',
  'falak.sampleIqamah': 'IQAMAH (SAMPLE)',
} as const;
