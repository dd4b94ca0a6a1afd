import type { Portion } from '@/core/quran/units';

// The words that are said before reciting.

/** What a reciter says before all else: "I seek refuge in Allah from Satan, the expelled". */
export const ISTIADHAH = 'أَعُوذُ بِٱللَّهِ مِنَ ٱلشَّيْطَٰنِ ٱلرَّجِيمِ';

/** The mushaf writes the sign for "no vowel" in a form of its own. */
export const inMushafSpelling = (text: string) => text.replaceAll('\u0652', '\u06e1');

/** At-Tawbah is the one surah without the basmala. */
export const opensSurah = (portion?: Portion) => portion?.from === 1 && portion.surah !== 9;

const SIGNS_ALONE = /^[\u06d6-\u06ea\u06ed]+$/;

/** "My Lord, increase me in knowledge": the last three words of 20:114. */
export const zidniWords = (ayah: string) =>
  ayah
    .split(' ')
    .filter((piece) => piece !== '' && !SIGNS_ALONE.test(piece))
    .slice(-3)
    .join(' ');
