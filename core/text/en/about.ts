export const about = {
  'about.credits.phone': '{city}. {names}',
} as const;
