import { TASBIH_RINGS } from '@/core/document/records';
import type { VerseRange } from '@/core/quran/reference';

// The few texts that the companion shows by itself. The verses are cut from the app's own texts (npm run data); the
// hadith are told in our own words. No scholar has reviewed the choice yet.

export type HadithSource = {
  ref: string;
  /** How scholars grade it. The first grade shows beside a hadith of a book that is graded one by one. */
  grades: readonly { name: string; grade: string }[];
  caseByCase: boolean;
  disputed: boolean;
};

/** A verse for a day, with the question that it asks. */
export type Thought = { verse: VerseRange; arabic: string; meaning: string; question: string };
type FastLine = { verse: VerseRange; text: string; isCut: boolean };

const verses = require('../../data/built/companion.json') as {
  thoughts: readonly Thought[];
  fastLines: readonly FastLine[];
  bismillah: string;
  salawat: { verse: VerseRange; meaning: string };
};

const hadith = (ref: string): HadithSource => ({ ref, grades: [], caseByCase: false, disputed: false });

export const COMPANION = {
  thoughts: verses.thoughts,
  bismillah: { arabic: verses.bismillah, sources: [hadith('Bukhari 5376'), hadith('Muslim 2022')] },
  qadrDua: {
    arabic: 'اللَّهُمَّ إِنَّكَ عَفُوٌّ تُحِبُّ الْعَفْوَ فَاعْفُ عَنِّي',
    transliteration: 'Allahumma innaka ‘afuwwun tuhibbul-‘afwa fa‘fu ‘anni',
    meaning: 'O Allah, You are the Pardoner and You love to pardon, so pardon me.',
    source: { ...hadith('Tirmidhi 3513'), disputed: true },
  },
  tasbih: {
    phrases: ['SubhanAllah', 'Alhamdulillah', 'Allahu Akbar'],
    counts: TASBIH_RINGS,
    source: hadith('Muslim 596'),
  },
  hadithLines: {
    shawwal: {
      text: 'Whoever fasts Ramadan and lets six days of Shawwal follow it has as good as fasted all the year.',
      source: hadith('Muslim 1164'),
    },
    deed: {
      text: 'Think little of no good deed, not even of meeting your brother with a cheerful face.',
      source: hadith('Muslim 2626'),
    },
    tenVerses: {
      text: 'Whoever stands in prayer at night with ten verses is not written among the heedless.',
      source: hadith('Abu Dawud 1398'),
    },
  },
  fastLines: verses.fastLines,
  salawat: verses.salawat,
  nightReading: { verse: { surah: 97, from: 1, to: 5 } },
  qiyamReferences: {
    verses: [
      { surah: 17, from: 79, to: 79 },
      { surah: 73, from: 2, to: 6 },
    ],
    hadith: [hadith('Bukhari 1145'), hadith('Muslim 1163')],
  },
  lastTenReferences: { hadith: [hadith('Bukhari 2017'), hadith('Bukhari 2020')] },
} as const;

/** Removes the sign that marks a quarter of a hizb. */
export const withoutRubAlHizb = (text: string) => text.replace(/^\u06DE\s*/, '');
