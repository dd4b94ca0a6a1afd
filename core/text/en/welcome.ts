export const welcome = {
  'welcome.meaning': '“{meaning}”',
  'welcome.tagline': 'The day, shaped by its prayers',
} as const;
