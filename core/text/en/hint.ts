export const hint = {
  'hint.pause': 'Pause',
  'hint.play': 'Play',
} as const;
