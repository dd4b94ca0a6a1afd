import { expect, test } from 'vitest';
import { keepWordsTogether } from './keep-words-together';

test.each([
  'The Cow_· 286_ayahs_· p._2', // a dot never begins a line
  'Tuesday, May_5',
  'Monday_· 26_Rajab_1448_AH',
  '0_of_5_done',
  '349_MB_· in_use',
  'Fajr_5:10 Dhuhr_13:02 Asr_17:20', // a row of times breaks between them
  'better for reward and better for_hope',
  'al-Bukhari_2311, 5009, 5011_· Muslim',
  'Its name', // no sentence
  'Transliteration off', // too long to be one
])('%s', (text) => {
  expect(keepWordsTogether(text.replaceAll('_', ' '))).toBe(text.replaceAll('_', '\u00a0'));
});
