// How each prayer's adhan sounds.

export const sound = {
  'sound.adhan': 'Adhan',
  'sound.all': 'All five',
  'sound.choice': '{sound} for {prayer}',
  'sound.note':
    'Silent still shows the notice at the prayer, without sound or vibration. Turning a prayer off, and its delay, stay in Settings → Adhan.',
  'sound.notifyOff': 'Notifications are off for Velmo, so no adhan can come.',
  'sound.notifyOff.allow': 'Allow',
  'sound.notifyOff.pill': 'Notifications are off: no adhan',
  'sound.notifyOff.settings': 'Open settings',
  'sound.off': 'Off in Settings → Adhan',
  'sound.quiet.label': 'Quiet for a while',
  'sound.quiet.next': 'The next adhan',
  'sound.quiet.on': 'Quiet until {time}',
  'sound.quiet.pill': 'Adhans quiet until {time}',
  'sound.quiet.twoHours': '2 hours',
  'sound.quiet.undo': 'Undo',
  'sound.quiet.undone': 'Adhans back as set',
  'sound.quiet.untilFajr': 'Until Fajr',
  'sound.row.iftar': '{prayer} · iftar',
  'sound.saveFailed': 'That could not be saved on this phone. Try again.',
  'sound.set': '{prayer}: {sound}',
  'sound.silenced': 'A phone on silent or Do Not Disturb keeps the adhan silent too.',
  'sound.silent': 'Silent',
  'sound.title': 'The adhan at each prayer',
  'sound.vibrate': 'Vibrate',
} as const;
