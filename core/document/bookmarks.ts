import { PAGE_STARTS } from '@/core/quran/units';
import { type Settings, withQuran } from './document';
import type { Bookmark } from './reading';
import { BOOKMARKS_MAX } from './terms';

// A bookmark with a page marks the whole page, one without marks its ayah. The 101st bookmark replaces the oldest.

export const isBookmarked = ({ quran }: Settings, surah: number, ayah: number) =>
  quran.bookmarks.some((mark) => isAt(mark, surah, ayah));

export const isPageBookmarked = ({ quran }: Settings, page: number) =>
  quran.bookmarks.some((mark) => mark.page === page);

export const toggleBookmark = (settings: Settings, surah: number, ayah: number, now = new Date()): Settings =>
  toggleMark(settings, (mark) => isAt(mark, surah, ayah), { surah, ayah, at: now.getTime() });

/** A page that doesn't exist leaves the settings as they are. */
export function togglePageBookmark(settings: Settings, page: number, now = new Date()): Settings {
  const [surah, ayah] = PAGE_STARTS[page - 1] ?? [];
  if (!surah || !ayah) return settings;
  return toggleMark(settings, (mark) => mark.page === page, { surah, ayah, at: now.getTime(), page });
}

const isAt = (mark: Bookmark, surah: number, ayah: number) =>
  mark.page === undefined && mark.surah === surah && mark.ayah === ayah;

function toggleMark(settings: Settings, isIt: (mark: Bookmark) => boolean, added: Bookmark): Settings {
  const { bookmarks } = settings.quran;
  const others = bookmarks.filter((mark) => !isIt(mark));
  const removed = others.length < bookmarks.length;
  return withQuran(settings, { bookmarks: removed ? others : [...bookmarks, added].slice(-BOOKMARKS_MAX) });
}
