import { ayahsCovered, overlap } from '@/core/hifz/portions';
import type { Portion } from '@/core/quran/units';

/** How many different ayahs of a surah the portions hold. */
export const learnedInSurah = (learned: readonly Portion[], surah: number) =>
  ayahsCovered(learned.filter((portion) => portion.surah === surah));

export const isLearned = (learned: readonly Portion[], surah: number, ayah: number) =>
  learned.some((portion) => overlap(portion, { surah, from: ayah, to: ayah }));
