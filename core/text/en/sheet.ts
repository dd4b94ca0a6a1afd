export const sheet = {
  'sheet.close': 'Close',
} as const;
