import type { FoundPlaylist } from '@/core/player/playlists';
import type { I18n } from '@/core/text/i18n';
import { quran } from './quran';

/** Plays a playlist, and returns a toast's text. Empty while it is being downloaded, which the mini player shows. */
export function startPlaylist({ id, name }: Pick<FoundPlaylist, 'id' | 'name'>, { t }: I18n, part = 0) {
  const heard = quran.playPlaylist(id, part) && !quran.read().waiting;
  return heard ? t('player.list.playing', { name }) : '';
}
