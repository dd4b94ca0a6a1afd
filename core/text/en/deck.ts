// The cards that are pulled up over the home.

export const deck = {
  'deck.comingUp': 'Coming up',
  'deck.travel.detail': 'Nearby masjids · pick one for today',
  'deck.travel.today': 'Today at {name} · change',
  'deck.tvs': 'Your TVs',
  'deck.tvs.adhan': 'Adhan · {prayer}',
  'deck.tvs.away': 'Away',
  'deck.tvs.lastSeen': 'Last seen {time}',
  'deck.tvs.none': 'Pair a TV',
  'deck.tvs.playing': 'Playing Qur’an',
  'deck.tvs.showing': 'Showing {screen}',
  'deck.yourQuran': 'Your Qur’an',
} as const;
