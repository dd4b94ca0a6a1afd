import { BOOKMARKS_MAX } from '@/core/document/terms';
import { surahName } from '@/core/player/texts';
import type { AyahRef } from '@/core/quran/units';
import type { I18n } from '@/core/text/i18n';

export type ToggleResult = {
  removed: boolean;
  /** How many there were before. */
  count: number;
};

/** What is said once an ayah is saved or let go; the 101st takes the place of the oldest. */
export function ayahSaveWords(
  { t, number }: I18n,
  { removed, count }: ToggleResult,
  { surah, ayah }: AyahRef,
): string {
  if (removed) return t('reader.toast.removed');
  const place = { surah: surahName(surah), ref: `${number(surah)}:${number(ayah)}` };
  return count >= BOOKMARKS_MAX
    ? t('glue.reader.saved.full', { ...place, n: number(BOOKMARKS_MAX) })
    : t('reader.toast.saved', place);
}

export function pageSaveWords({ t, number }: I18n, { removed, count }: ToggleResult, page: number): string {
  if (removed) return t('reader.toast.pageRemoved', { n: number(page) });
  return count >= BOOKMARKS_MAX
    ? t('glue.reader.pageSaved.full', { page: number(page), n: number(BOOKMARKS_MAX) })
    : t('reader.toast.pageSaved', { n: number(page) });
}
