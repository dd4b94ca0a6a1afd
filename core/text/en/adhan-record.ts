export const adhanRecord = {
  'adhanRecord.cut': '{prayer} · ended early {time}',
  'adhanRecord.failed': '{prayer} · couldn’t play {time}',
  'adhanRecord.help':
    'OK shows the next. Newest first: {list}. “Not played”: the TV was off, or Velmo was not open. “End not heard”: it began, and Velmo closed before it ended.',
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
