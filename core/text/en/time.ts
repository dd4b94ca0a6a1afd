export const time = {
  'time.hour': 'Hour',
  'time.minute': 'Minutes',
} as const;
