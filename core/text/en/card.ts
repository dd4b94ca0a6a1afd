export const card = {
  'card.adhanAt': 'Adhan at {time}',
  'card.beginsIn': '{prayer} begins in {duration}',
  'card.jumuah': "JUMU'AH",
  'card.jumuahAt': "Jumu'ah {time}",
  'card.khutbahAt': 'Khutbah {time}',
  'card.now': 'NOW',
  'card.separator': ' · ',
  'card.unavailable': "Prayer times can't be calculated for this location. Check Settings.",
} as const;
