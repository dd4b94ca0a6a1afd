export const shawwal = {
  'shawwal.ask.lead': 'Eid Mubarak. Velmo can keep count of six fasts this month, on any days you choose.',
  'shawwal.ask.lead.later': 'Velmo can keep count of six fasts this month, on any days you choose.',
  'shawwal.ask.no': 'No thanks',
  'shawwal.ask.note':
    'Not on Eid day. They need not be in a row. This stays on your phone and never shows on a TV.',
  'shawwal.ask.question': 'Keep count?',
  'shawwal.ask.title': 'Fast six days of Shawwal?',
  'shawwal.ask.yes': 'Yes, keep count',
  'shawwal.ask.yes.help': 'Six dots on Home’s sheet until Shawwal ends',
  'shawwal.card.accepted': 'May Allah accept it',
  'shawwal.card.allSix': 'All six · may Allah accept them',
  'shawwal.card.count': '{done} of {of}',
  'shawwal.card.fasted': 'I fasted today',
  'shawwal.card.fastedYesterday': 'I fasted yesterday',
  'shawwal.card.heading': 'Shawwal',
  'shawwal.card.left': 'Any six days this month · {days} left',
  'shawwal.card.note':
    'Scholars differ on whether days owed from Ramadan come first, and on one fast counting for both. Velmo keeps both counts.',
  'shawwal.card.title': 'Six of Shawwal',
  'shawwal.which.lead': 'You have days from Ramadan to make up as well. Which was today?',
  'shawwal.which.leadYesterday': 'You have days from Ramadan to make up as well. Which was yesterday?',
  'shawwal.which.madeUp': 'A day made up from Ramadan',
  'shawwal.which.note':
    'Scholars differ on whether the days owed come first, and on one fast counting for both. Velmo keeps both counts and leaves the ruling to a scholar you trust.',
  'shawwal.which.six': 'One of the six of Shawwal',
  'shawwal.which.title': 'Today’s fast',
  'shawwal.which.titleYesterday': 'Yesterday’s fast',
} as const;
