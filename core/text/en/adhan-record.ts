export const adhanRecord = {
  'adhanRecord.cut': '{prayer} · ended early {time}',
  'adhanRecord.failed': "{prayer} · couldn't play {time}",
  'adhanRecord.help.none':
    'Each adhan this TV plays, stops, misses or cannot play is listed here for three days.',
  'adhanRecord.missed': '{prayer} · not played {time}',
  'adhanRecord.none': 'None yet',
  'adhanRecord.onDay': '{day} {line}',
  'adhanRecord.played': '{prayer} · played {time}',
  'adhanRecord.playedMuted': '{prayer} · played {time}, the TV was muted',
  'adhanRecord.started': '{prayer} · began {time}, end not heard',
  'adhanRecord.stopped': '{prayer} · stopped {time}',
} as const;
