export const dua = {
  'dua.line.1': 'O Allah, Lord of this perfect call',
  'dua.line.1.translit': 'Allāhumma rabba hādhihi-d-daʿwati-t-tāmmah',
  'dua.line.2': 'and of the prayer about to be established,',
  'dua.line.2.translit': 'wa-ṣ-ṣalāti-l-qāʾimah',
  'dua.line.3': 'grant Muhammad al-Wasilah and al-Fadilah,',
  'dua.line.3.translit': 'āti Muḥammadani-l-wasīlata wa-l-faḍīlah',
  'dua.line.4': 'and raise him to the praised station You have promised him.',
  'dua.line.4.translit': 'wa-bʿathhu maqāman maḥmūdani-lladhī waʿadtah',
  'dua.playing': 'Dua after the adhan',
  'dua.recited': 'Recited by {credit}',
  'dua.salawat': 'SALAWAT',
  'dua.salawat.1':
    'O Allah, send prayers upon Muhammad and upon the family of Muhammad, as You sent prayers upon Ibrahim and upon the family of Ibrahim. You are Praiseworthy, Glorious.',
  'dua.salawat.1.translit':
    'Allāhumma ṣalli ʿalā Muḥammadin wa ʿalā āli Muḥammad, kamā ṣallayta ʿalā Ibrāhīma wa ʿalā āli Ibrāhīm, innaka Ḥamīdun Majīd',
  'dua.say': 'Say the dua after the adhan',
  'dua.source': 'Bukhari 614 · Salawat: Bukhari 3370',
  'dua.title': 'DUA AFTER THE ADHAN',
} as const;
