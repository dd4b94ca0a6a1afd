// The prayers on a TV in ambient mode.

export const ambient = {
  'ambient.current': 'Current: {current} · {next} {time}',
  'ambient.next': 'Next: {next} · {time}',
} as const;
