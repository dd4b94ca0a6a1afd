import { COMPANION } from '@/core/companion/content';
import type { Settings } from '@/core/document/document';
import { reckoningOf } from '@/core/masjid/reckoning';
import { ramadanDay } from '@/core/prayer/hijri';
import type { AyahRef } from '@/core/quran/units';
import { ayahOfTheDay, curatedVerses } from '@/core/quran/verses';
import { openedFrom, type ReaderParams } from './params';

/**
 * Whether the home screen or a widget plays the ayah of the day. The place where the user listens then stays as it was.
 */
export const dayVerseApart = ({ from }: Pick<ReaderParams, 'from'>) => openedFrom(from) === 'ayah-of-day';

/**
 * The ayah after which the ayah of the day stops playing, since it may be several ayahs. 0 for any other recitation.
 */
export function dayVerseStop(
  params: Pick<ReaderParams, 'from' | 'play'>,
  { surah, ayah }: AyahRef,
  now: Date,
  settings: Settings,
): number {
  if (!dayVerseApart(params) || params.play !== '1') return 0;
  const verses = curatedVerses();
  const ramadan = ramadanDay(now, reckoningOf(settings)) !== null;
  const candidates = [
    ayahOfTheDay(verses, now, ramadan, settings.quran.collection),
    COMPANION.nightReading.verse,
    ...verses.filter(({ tags }) => tags.includes('ayah') || tags.includes('ramadan')),
    ...COMPANION.thoughts.map(({ verse }) => verse),
  ];
  const found = candidates.find((verse) => verse?.surah === surah && verse.from === ayah);
  return found ? Math.max(found.from, found.to) : 0;
}
