export const qibla = {
  'qibla.allow': 'Use the compass',
  'qibla.allow.help':
    'The compass needs location access to find true north. Your location stays on this device.',
  'qibla.atKaaba': 'You are at the Kaaba.',
  'qibla.bearing': '{degrees}° from north',
  'qibla.calibrate':
    'Compass accuracy is low. Move your phone in a figure-eight away from metal and magnets.',
  'qibla.east': 'E',
  'qibla.facing': 'Facing the Qibla',
  'qibla.finding': 'Finding north…',
  'qibla.fromNorth': 'from north',
  'qibla.heading': 'Heading {degrees}°, {point}',
  'qibla.kmToKaaba': 'km to the Kaaba',
  'qibla.magnetic': 'Using magnetic north: allow location for true north.',
  'qibla.needLocation': 'Set your location to find the Qibla.',
  'qibla.noCompass': 'This device has no compass. Face {degrees}° from north (clockwise from north).',
  'qibla.north': 'N',
  'qibla.northeast': 'NE',
  'qibla.northwest': 'NW',
  'qibla.south': 'S',
  'qibla.southeast': 'SE',
  'qibla.southwest': 'SW',
  'qibla.turnLeft': 'Turn left',
  'qibla.turnRight': 'Turn right',
  'qibla.waiting':
    'The compass has not answered yet. The Qibla is {degrees}° from north (clockwise from north).',
  'qibla.west': 'W',
} as const;
