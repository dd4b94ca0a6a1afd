export const duration = {
  'duration.hoursMinutes': '{h}h {mm}m',
  'duration.minutes': '{m} min',
} as const;
