import { type Settings, withQuran } from '@/core/document/document';
import type { Bookmark } from '@/core/document/reading';
import { READINGS_MAX } from '@/core/document/terms';
import { withActiveReading, withReadings } from '@/core/document/updaters';
import {
  deletePlaylist,
  insertPlaylistPart,
  removeFromPlaylist,
  restorePlaylist,
  withPlaylists,
} from '@/core/player/playlists';
import { removeReading } from './readings';
import { removeSaved, type SavedBookmark } from './saved';

/**
 * Removes a record, and can put it back where it was. Both work on the settings as they are by then,
 * and return them unchanged when there is nothing to do: undoing twice does no harm.
 */
export type Removal = { apply: Change; undo: Change };
type Change = (settings: Settings) => Settings;

/** Null for the last one, which stays. */
export function readingRemoval({ quran }: Settings, id: string): Removal | null {
  const at = quran.readings.findIndex((reading) => reading.id === id);
  if (at < 0 || quran.readings.length < 2) return null;
  const reading = quran.readings[at];
  const wasActive = quran.reading === id;
  return {
    apply: (now) => removeReading(now, id),
    undo: (now) => {
      const { readings } = now.quran;
      if (readings.length >= READINGS_MAX || readings.some((each) => each.id === id)) return now;
      const back = withReadings(now, readings.toSpliced(at, 0, reading));
      return wasActive ? withActiveReading(back, id) : back;
    },
  };
}

type Saved = Pick<SavedBookmark, 'kind' | 'page' | 'surah' | 'ayah'>;

export function savedRemoval({ quran }: Settings, row: Saved): Removal | null {
  const isIt = ({ page, surah, ayah }: Bookmark) =>
    row.kind === 'page' ? page === row.page : !page && surah === row.surah && ayah === row.ayah;
  const at = quran.bookmarks.findIndex(isIt);
  if (at < 0) return null;
  const bookmark = quran.bookmarks[at];
  return {
    apply: (now) => removeSaved(now, row),
    undo: (now) => {
      const { bookmarks } = now.quran;
      return bookmarks.some(isIt) ? now : withQuran(now, { bookmarks: bookmarks.toSpliced(at, 0, bookmark) });
    },
  };
}

/** Removes one of the user's playlists. Null for the app's own. */
export function playlistRemoval({ quran }: Settings, id: string): Removal | null {
  const at = quran.playlists.findIndex((list) => list.id === id);
  if (at < 0) return null;
  const list = quran.playlists[at];
  return {
    apply: (now) => withPlaylists(now, (lists) => deletePlaylist(lists, id)),
    undo: (now) => withPlaylists(now, (lists) => restorePlaylist(lists, list, at)),
  };
}

export function partRemoval({ quran }: Settings, id: string, index: number): Removal | null {
  const part = quran.playlists.find((list) => list.id === id)?.items[index];
  if (!part) return null;
  return {
    apply: (now) => withPlaylists(now, (lists) => removeFromPlaylist(lists, id, index)),
    undo: (now) => withPlaylists(now, (lists) => insertPlaylistPart(lists, id, index, part)),
  };
}
