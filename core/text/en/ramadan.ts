export const ramadan = {
  'ramadan.day': 'Day {day} of Ramadan',
  'ramadan.firstNight': 'The first night of Ramadan',
  'ramadan.goal': 'Qur’an goal · Juz {juz} of 30',
  'ramadan.iftar': 'IFTAR',
  'ramadan.iftarIn': 'Iftar in {duration}',
  'ramadan.label': 'RAMADAN MUBARAK',
  'ramadan.lastTen': 'Night {night} · one of the last ten nights · seek Laylat al-Qadr in all ten',
  'ramadan.oddNight': 'Night {night} · an odd night of the last ten · seek Laylat al-Qadr in all ten',
  'ramadan.suhoorEnds': 'SUHOOR ENDS',
  'ramadan.suhoorIn': 'Suhoor ends in {duration}',
  'ramadan.suhoorTomorrow': 'Suhoor ends',
  'ramadan.taraweeh': 'Taraweeh',
} as const;
