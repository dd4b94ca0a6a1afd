import {
  isBookmarked,
  isPageBookmarked,
  toggleBookmark,
  togglePageBookmark,
} from '@/core/document/bookmarks';
import type { Settings } from '@/core/document/document';
import { type Bookmark, isAyah } from '@/core/document/reading';
import { foldName } from '@/core/quran/names';
import { findSurahs } from '@/core/quran/search';
import { SURAHS } from '@/core/quran/surahs';
import { ayahIndex, juzOf, PAGE_STARTS, pageOf } from '@/core/quran/units';
import type { I18n } from '@/core/text/i18n';
import { ayahTitle, isNumber } from './jumps';

// What the user has saved: ayahs and pages, the latest first, and notes in the order of the Quran.

export type SavedBookmark = {
  key: string;
  kind: 'page' | 'ayah';
  /** 0 for an ayah. */
  page: number;
  surah: number;
  ayah: number;
  mode?: 'page';
  title: string;
  meta: string;
};

export type SavedNote = { key: string; surah: number; ayah: number; title: string; text: string };

export type SavedView = {
  bookmarks: SavedBookmark[];
  notes: SavedNote[];
  notesHeading: string;
  empty: string;
};

export function savedView({ quran }: Settings, i18n: I18n): SavedView {
  const notes = Object.entries(quran.notes).flatMap(([key, text]): SavedNote[] => {
    const [surah, ayah] = key.split(':').map(Number);
    if (!text || !isAyah(surah, ayah)) return [];
    return [{ key: `n${key}`, surah, ayah, title: ayahTitle(surah, ayah, i18n), text }];
  });
  return {
    bookmarks: quran.bookmarks.map((mark) => savedBookmark(mark, i18n)).reverse(),
    notes: notes.sort((a, b) => ayahIndex(a.surah, a.ayah) - ayahIndex(b.surah, b.ayah)),
    notesHeading: i18n.t('qtab.saved.notes'),
    empty: i18n.t('qtab.saved.none'),
  };
}

export function searchSaved(view: SavedView, query: string): SavedView {
  const folded = foldName(query);
  if (!folded) return view;
  const surahs = isNumber(query) ? [] : findSurahs(query);
  const matches = (surah: number, ...texts: string[]) =>
    surahs.includes(surah) || texts.some((text) => foldName(text).includes(folded));
  return {
    ...view,
    bookmarks: view.bookmarks.filter(({ surah, title, meta }) => matches(surah, title, meta)),
    notes: view.notes.filter(({ surah, title, text }) => matches(surah, title, text)),
  };
}

/** Never adds a bookmark: one that is gone already leaves the settings as they are. */
export function removeSaved(
  settings: Settings,
  { kind, page, surah, ayah }: Pick<SavedBookmark, 'kind' | 'page' | 'surah' | 'ayah'>,
  now = new Date(),
): Settings {
  if (kind === 'page')
    return isPageBookmarked(settings, page) ? togglePageBookmark(settings, page, now) : settings;
  return isBookmarked(settings, surah, ayah) ? toggleBookmark(settings, surah, ayah, now) : settings;
}

function savedBookmark({ surah, ayah, page }: Bookmark, i18n: I18n): SavedBookmark {
  const { t, number } = i18n;
  const meta = t('qtab.saved.meta', {
    page: number(pageOf(surah, ayah)),
    juz: number(juzOf(surah, ayah)),
  });
  if (!page) {
    const title = ayahTitle(surah, ayah, i18n);
    return { key: `${surah}:${ayah}`, kind: 'ayah', page: 0, surah, ayah, title, meta };
  }
  const [first] = PAGE_STARTS[page - 1];
  const title = t('qtab.saved.page', { page: number(page), surah: SURAHS[first - 1].name });
  return { key: `p${page}`, kind: 'page', page, surah, ayah, mode: 'page', title, meta };
}
