// The question which script of the Quran a new user reads.

export const script = {
  'script.ask.continue': 'Continue',
  'script.ask.indopak': 'IndoPak',
  'script.ask.indopak.who': 'The mushaf of India, Pakistan and Bangladesh.',
  'script.ask.kicker': 'The Qur’an',
  'script.ask.madinah': 'Madinah Mushaf',
  'script.ask.madinah.who': 'The mushaf of Madinah, read in the Arab world and most countries.',
  'script.ask.sub': 'The words are the same. Choose the writing your eyes know.',
  'script.ask.title': 'Which mushaf do you read?',
} as const;
