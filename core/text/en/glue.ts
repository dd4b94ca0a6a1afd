// Messages of the player and the reader.

export const glue = {
  'glue.mini.getting.failed': '{surah} could not be downloaded.',
  'glue.mini.getting.full': '{surah} is not on this phone, and there is no room for it.',
  'glue.mini.getting.offline': '{surah} is not on this phone, and there is no connection.',
  'glue.mini.toTv.done': '{surah} is playing on {tv}',
  'glue.mini.toTv.done.unnamed': '{surah} is playing on the TV',
  'glue.reader.addTo.surah.ask': 'All of {surah}: you choose the playlist',
  'glue.reader.pageSaved.full': 'Page {page} saved. Saved keeps {n}, so the oldest one went.',
  'glue.reader.saved.full': 'Saved · {surah} {ref}. Saved keeps {n}, so the oldest one went.',
  'glue.settings.reading.sub': 'View, sizes, script, translation, tajweed',
} as const;
