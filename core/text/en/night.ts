// The nights of Ramadan.

export const night = {
  'night.calendar': 'the last ten nights, each on the eve of its day · odd nights in gold',
  'night.chip': 'Night {night} of Ramadan',
  'night.chip.even': 'Night {night} · the last ten nights',
  'night.chip.odd': 'Night {night} · an odd night of the last ten',
  'night.heading': 'Tonight · the {nth} night',
  'night.lead.even': 'One of the last ten nights. Seek Laylat al-Qadr in all ten.',
  'night.lead.odd': 'One of the odd nights of the last ten. Seek Laylat al-Qadr in all ten.',
  'night.notice.title': 'The {nth} night of Ramadan',
  'night.reading': 'Tonight’s reading',
  'night.reading.value': '{surah} · {ayahs}',
} as const;
