// The log, and pairing a TV.

export const more = {
  'more.log': 'Diagnostics log',
  'more.tvs.names': '{names} · pair another',
  'more.tvs.none': 'Pair a TV to play the Qur’an on it and change its settings from here',
} as const;
