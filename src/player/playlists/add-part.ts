import type { PlaylistPart } from '@/core/document/reading';
import { OWN_PLAYLIST_ITEMS_MAX } from '@/core/document/terms';
import { addToPlaylist, withPlaylists } from '@/core/player/playlists';
import { partLabel } from '@/core/player/texts';
import type { I18n } from '@/core/text/i18n';
import { settings } from '@/src/state/settings';

/** Adds a part to one of the user's playlists, and says in a sentence how that went. */
export function addPart(
  list: { id: string; name: string },
  part: PlaylistPart,
  i18n: I18n,
): { added: boolean; message: string } {
  const before = settings.read().quran.playlists;
  const saved = settings.update((now) => withPlaylists(now, (lists) => addToPlaylist(lists, list.id, part)));
  if (!saved) return { added: false, message: '' }; // the settings show the failure themselves
  const added = settings.read().quran.playlists !== before;
  const message = added
    ? i18n.t('player.list.added', { part: partLabel(part, i18n), name: list.name })
    : i18n.t('player.list.isFull', { name: list.name, n: i18n.number(OWN_PLAYLIST_ITEMS_MAX) });
  return { added, message };
}
