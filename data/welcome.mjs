import { surahs } from './packages.mjs';
import { uthmani } from './uthmani.mjs';

/** "And establish prayer at the two ends of the day and at the approach of the night." */
const [SURAH, AYAH] = [11, 114];

const opening = (text, words) => text.split(' ').slice(0, words).join(' ');

/** Takes the verse that greets new users from the app's own texts. */
export function documents() {
  const arabic = opening(uthmani()[SURAH - 1][AYAH - 1], 2);
  const meaning = opening(surahs[SURAH - 1].verses[AYAH - 1].text, 3);
  return { 'welcome.json': { surah: SURAH, ayah: AYAH, arabic, meaning } };
}
