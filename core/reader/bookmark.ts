import {
  isBookmarked,
  isPageBookmarked,
  toggleBookmark,
  togglePageBookmark,
} from '@/core/document/bookmarks';
import type { Settings } from '@/core/document/document';
import type { StoredDocument } from '@/core/document/stored-document';
import { BOOKMARKS_MAX } from '@/core/document/terms';
import { surahName } from '@/core/player/texts';
import type { AyahRef } from '@/core/quran/units';
import type { I18n } from '@/core/text/i18n';

// Both save a bookmark, or remove it if it is there. They return the message to show, or "" if nothing could be saved.
// A bookmark too many replaces the oldest one, and the message says so.

type Store = Pick<StoredDocument<Settings>, 'read' | 'update'>;

export function markAyah(settings: Store, { surah, ayah }: AyahRef, now: Date, { t, number }: I18n): string {
  const before = settings.read();
  if (!settings.update((all) => toggleBookmark(all, surah, ayah, now))) return '';
  if (isBookmarked(before, surah, ayah)) return t('reader.toast.removed');
  const place = { surah: surahName(surah), ref: `${number(surah)}:${number(ayah)}` };
  return isFull(before)
    ? t('glue.reader.saved.full', { ...place, n: number(BOOKMARKS_MAX) })
    : t('reader.toast.saved', place);
}

export function markPage(settings: Store, page: number, now: Date, { t, number }: I18n): string {
  const before = settings.read();
  if (!settings.update((all) => togglePageBookmark(all, page, now))) return '';
  if (isPageBookmarked(before, page)) return t('reader.toast.pageRemoved', { n: number(page) });
  return isFull(before)
    ? t('glue.reader.pageSaved.full', { page: number(page), n: number(BOOKMARKS_MAX) })
    : t('reader.toast.pageSaved', { n: number(page) });
}

const isFull = ({ quran }: Settings) => quran.bookmarks.length >= BOOKMARKS_MAX;
