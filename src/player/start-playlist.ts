import type { FoundPlaylist } from '@/core/player/playlists';
import type { I18n } from '@/core/text/i18n';
import { quran } from './quran';

/** Plays a playlist, and returns what to say of it: nothing while it is on its way, which the small player tells. */
export function startPlaylist({ id, name }: Pick<FoundPlaylist, 'id' | 'name'>, { t }: I18n, part = 0) {
  const heard = quran.playPlaylist(id, part) && !quran.read().waiting;
  return heard ? t('player.list.playing', { name }) : '';
}
