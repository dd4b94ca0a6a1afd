export const iftarActivity = {
  'iftarActivity.adhan': 'Iftar · Maghrib adhan {time}',
  'iftarActivity.alert': 'Iftar at {time}',
  'iftarActivity.iftar': 'Iftar {time}',
  'iftarActivity.in': 'in',
  'iftarActivity.now': 'now',
  'iftarActivity.suhoor': 'Suhoor {time}',
} as const;
