// Notifications beside the adhan.

export const notice = {
  'notice.channel.gentle': 'Reminders',
  'notice.runsOut.body': 'Velmo sets the next week of adhans each time it opens.',
  'notice.runsOut.title': 'Open Velmo to keep the adhan going',
} as const;
