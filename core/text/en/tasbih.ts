export const tasbih = {
  'tasbih.done': 'Done. The rings clear at the next prayer.',
  'tasbih.heading': 'After {prayer} · the tasbih',
  'tasbih.ring': '{phrase}: {count} of {of}',
  'tasbih.ring.full': '✓',
  'tasbih.tap': 'Tap a ring to count',
} as const;
