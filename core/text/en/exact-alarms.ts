export const exactAlarms = {
  'exactAlarms.ask.allow': 'Allow',
  'exactAlarms.ask.body':
    'Android lets Velmo play the adhan at the exact minute only with “Alarms & reminders” allowed. Without it, the adhan may come a few minutes late. On the next page, turn on Allow setting alarms and reminders.',
  'exactAlarms.ask.later': 'Not now',
  'exactAlarms.ask.title': 'Hear the adhan on time',
} as const;
