// The adhan's notifications.

export const notify = {
  'notify.body': 'It is time for {prayer} prayer.',
  'notify.channel.fajr': 'Fajr adhan',
  'notify.channel.silent': 'Prayer time (silent)',
  'notify.channel.standard': 'Adhan',
  'notify.channel.vibrate': 'Prayer time (vibrate)',
  'notify.title': '{prayer} · {time}',
} as const;
