export const iftar = {
  'iftar.countdown.title': 'Iftar · {time}',
  'iftar.line': 'A time for your own dua.',
  'iftar.name': 'Bismillah',
} as const;
