export const firstRun = {
  'firstRun.adhan.asrNext': 'When Asr begins is yours to choose on the next screen.',
  'firstRun.adhan.body.both':
    'For that, your phone will ask to let Velmo send notifications, and to ring exactly on time. Each prayer can be set to Adhan, Vibrate or Silent later.',
  'firstRun.adhan.body.denied':
    'Notifications for Velmo are turned off in your phone’s settings. Turn them on there to hear the adhan. Each prayer can be set to Adhan, Vibrate or Silent later.',
  'firstRun.adhan.body.exact':
    'For that, your phone will ask to let Velmo ring exactly on time: on the next page, turn on Allow setting alarms and reminders. Each prayer can be set to Adhan, Vibrate or Silent later.',
  'firstRun.adhan.body.notify':
    'For that, your phone will ask to let Velmo send notifications. Each prayer can be set to Adhan, Vibrate or Silent later.',
  'firstRun.adhan.body.on': 'The adhan is on. Each prayer can be set to Adhan, Vibrate or Silent later.',
  'firstRun.adhan.heading': 'Velmo calls the adhan at each prayer',
  'firstRun.adhan.lead': 'In {place}, today:',
  'firstRun.adhan.leadElsewhere': 'In {place}, today, on this phone’s clock:',
  'firstRun.adhan.notNow': 'Not now',
  'firstRun.adhan.notNow.note':
    'Not now: Velmo shows the times without a sound, and Home keeps one quiet line to turn the adhan on.',
  'firstRun.adhan.openSettings': 'Open settings',
  'firstRun.adhan.title': 'The adhan',
  'firstRun.adhan.turnOn': 'Turn on the adhan',
  'firstRun.back': 'Back',
  'firstRun.place.coordsBad': 'Latitude runs from -90 to 90, longitude from -180 to 180.',
  'firstRun.place.coordsHelp': 'In degrees, as a map gives them: 41.6328 and -88.212.',
  'firstRun.place.deniedOpen':
    'Location permission is off. Search for your city instead, or allow location in your phone’s settings.',
  'firstRun.place.followOff': 'Saved: {label}. Velmo no longer follows your location.',
  'firstRun.place.lat': 'Latitude',
  'firstRun.place.lead': 'Velmo works out the prayer times for your city.',
  'firstRun.place.lng': 'Longitude',
  'firstRun.place.none': 'No cities found. Try fewer letters, or type the coordinates.',
  'firstRun.place.openSettings': 'Open settings',
  'firstRun.place.saved':
    'The city is saved the moment you choose it. With a city chosen, Velmo no longer follows your location; “Use my location” turns that back on.',
  'firstRun.place.title': 'Where are you?',
  'firstRun.place.typeCoords': 'Type coordinates',
  'firstRun.place.useCoords': 'Use these coordinates',
  'firstRun.place.useMine': 'Use my location',
  'firstRun.place.zoneNone':
    'No cities are listed for this phone’s time zone. Search for your city, or type the coordinates.',
  'firstRun.times.asr': 'When does Asr begin for you?',
  'firstRun.times.asr.note':
    'Not sure? Use the one your masjid uses. You can change it at any time from the foot of the day’s times.',
  'firstRun.times.choose': 'Choose one to go on',
  'firstRun.times.done': 'Done',
  'firstRun.times.for': 'For',
  'firstRun.times.method': 'Calculation method · sets Fajr and Isha',
  'firstRun.times.title': 'Your prayer times',
  'firstRun.welcome.adhan': 'The adhan at each prayer, here and on your TVs',
  'firstRun.welcome.begin': 'Begin',
  'firstRun.welcome.masjid': 'Your masjid’s iqamah times beside your own',
  'firstRun.welcome.note': 'No account. Nothing to sign up for.',
  'firstRun.welcome.quran': 'The Qur’an to read, to hear and to memorise',
} as const;
