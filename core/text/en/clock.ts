// Times on the clock of another city.

export const clock = {
  'clock.heading': '{text} · {city}',
  'clock.iqamah': 'iqamah in {city} time',
  'clock.now': '{city} time · {time} there now',
  'clock.of': '{city} time',
  'clock.phone': '{place} · on this phone’s clock',
  'clock.time': '{text} {city} time',
} as const;
