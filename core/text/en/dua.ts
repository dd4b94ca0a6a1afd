export const dua = {
  'dua.line.1': 'O Allah, Lord of this perfect call',
  'dua.line.2': 'and of the prayer about to be established,',
  'dua.line.3': 'grant Muhammad al-Wasilah and al-Fadilah,',
  'dua.line.4': 'and raise him to the praised station You have promised him.',
  'dua.playing': 'Dua after the adhan',
  'dua.recited': 'Recited by {credit}',
  'dua.salawat': 'SALAWAT',
  'dua.say': 'Say the dua after the adhan',
  'dua.title': 'DUA AFTER THE ADHAN',
} as const;
