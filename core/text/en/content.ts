export const content = {
  'content.badge.new': 'New',
  'content.badge.update': 'Update Velmo',
} as const;
