export const clock = {
  'clock.heading': '{heading} · {city} time',
  'clock.note': 'Times on this page are {city} time. It is {time} there now.',
  'clock.of': '{city} time',
  'clock.timeOf': '{time} {city} time',
} as const;
