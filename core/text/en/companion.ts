export const companion = {
  'companion.deed.do': 'I’ll do it',
  'companion.deed.done': 'May Allah accept it',
  'companion.deed.heading': 'After Asr · away from the phone',
  'companion.deed.line': 'A kind word or a smile for someone before sunset.',
  'companion.deed.line.ramadan': 'A kind word or a smile for someone before iftar.',
  'companion.go': '{label} ›',
  'companion.level.full': 'Full',
  'companion.level.full.help':
    'Something small in each prayer’s time, the tasbih after prayer, the countdown to iftar',
  'companion.level.gentle': 'Gentle',
  'companion.level.gentle.help':
    'A question after Fajr and its verse after Dhuhr, on your widget too; a word on the last ten nights',
  'companion.level.lead':
    'Velmo can offer one small thing after a prayer: a verse to think about, a few words of remembrance. Never more than one at a time, and nothing to catch up on.',
  'companion.level.lead.eve':
    'Ramadan begins tomorrow. Velmo can offer one small thing after a prayer: a verse to think about, a few words of remembrance. Never more than one at a time, and nothing to catch up on.',
  'companion.level.note':
    'Change it any time in Settings. Nothing is counted against you, and nothing leaves your phone.',
  'companion.level.quiet': 'Quiet',
  'companion.level.quiet.help': 'The adhan as always. The rest waits inside Velmo for when you open it',
  'companion.level.title': 'Velmo beside you',
  'companion.level.title.ramadan': 'Velmo beside you this Ramadan',
  'companion.notNow': 'Not now',
  'companion.question.heading': 'After Fajr · a question to carry',
  'companion.question.open': 'See the verse now',
  'companion.question.verse': 'The verse it comes from',
  'companion.question.when': 'Its verse comes after Dhuhr, at {time}',
  'companion.quote': '“{text}”',
  'companion.quote.cut': '“{text} …”',
  'companion.readOn': 'Read on',
  'companion.settings.fastsHeading': '{heading} · {year}',
  'companion.settings.label': 'Companion',
  'companion.settings.valueFasts': '{level} · counting fasts',
  'companion.settings.year': 'For Ramadan {year}',
  'companion.ten.heading': 'Tonight · ten verses',
  'companion.ten.open': 'Open the Qur’an',
  'companion.verse.heading': 'After Dhuhr · this morning’s question',
} as const;
