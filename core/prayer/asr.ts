import type { School } from './terms';

/** Only the Hanafi school prays asr later, so the other three share one choice. */
export const ASR_CHOICES = ['standard', 'hanafi'] as const;
export type AsrChoice = (typeof ASR_CHOICES)[number];

export const asrChoiceOf = (school: School): AsrChoice => (school === 'hanafi' ? 'hanafi' : 'standard');

/** A school that prays asr at the standard time stays as it is. */
export function schoolForChoice(current: School, choice: AsrChoice): School {
  if (choice === 'hanafi') return 'hanafi';
  return current === 'hanafi' ? 'shafii' : current;
}
