// What the home says about the current prayer and the next one.

export const card = {
  'card.adhanAt': 'Adhan at {time}',
  'card.beginsIn': '{prayer} begins in {duration}',
  'card.iftarLine': 'Bismillah · A time for your own dua',
  'card.iqamahAt': 'Iqamah {time}',
  'card.iqamahIn': 'Iqamah {time} · in {duration}',
  'card.jumuah': 'JUMU’AH',
  'card.jumuahAt': 'Jumu’ah {time}',
  'card.khutbahAt': 'Khutbah {time}',
  'card.lastThirdLabel': 'LAST THIRD OF THE NIGHT',
  'card.lastThirdNow': 'Last third of the night · Qiyam preferred time is now',
  'card.nextAt': 'Next: {prayer} at {time}',
  'card.now': 'NOW',
  'card.preferredNow': 'Preferred time is now',
  'card.qiyamAt': 'Qiyam (preferred) · {time}',
  'card.qiyamName': 'Qiyam al-Layl',
  'card.separator': ' · ',
  'card.stillCurrent': 'NOW · {prayer}',
  'card.unavailable': 'Prayer times can’t be calculated for this location. Check Settings.',
  'card.validUntilSunrise': '{prayer} lasts until sunrise, {time}',
} as const;
