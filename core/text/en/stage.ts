// The worlds of the home.

export const stage = {
  'stage.ayah.open': 'Open',
  'stage.ayah.recite': 'Recite',
  'stage.falak.backToNow': 'Back to now',
  'stage.falak.hint': 'Drag around the ring to see the day. Tap a prayer, or the Moon.',
  'stage.falak.moon': 'The Moon',
  'stage.falak.moonDay': 'Moon · day {day}',
  'stage.iqamahIn': 'Iqamah in {duration}',
  'stage.mode.ayah': 'Ayah',
  'stage.mode.calendar': 'Calendar',
  'stage.mode.falak': 'Falak',
  'stage.mode.jumuah': 'Jumu’ah',
  'stage.mode.names': 'Asma ul Husna',
  'stage.mode.prayer': 'Prayer times',
  'stage.mode.ramadan': 'Ramadan',
  'stage.mode.season': 'Season',
  'stage.settings.falak': 'Falak on the stage',
  'stage.settings.falak.help': 'The day on the Earth and Moon as one of the modes Home swipes through',
  'stage.then': 'then {prayer} {time}',
} as const;
