export const log = {
  'log.empty': 'Nothing logged yet.',
  'log.share': 'Share',
} as const;
