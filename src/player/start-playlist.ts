import type { FoundPlaylist } from '@/core/player/playlists';
import { surahName } from '@/core/player/texts';
import { gettingReady } from '@/core/shell/mini-player';
import type { I18n } from '@/core/text/i18n';
import { quran } from './quran';

/**
 * Plays a playlist, and returns a toast's text. Empty while it is being downloaded, which the mini player shows unless
 * it still shows something else.
 */
export function startPlaylist({ id, name }: Pick<FoundPlaylist, 'id' | 'name'>, { t }: I18n, part = 0) {
  if (!quran.playPlaylist(id, part)) return '';
  const { player, waiting } = quran.read();
  if (!waiting) return t('player.list.playing', { name });
  if (gettingReady(player.status, waiting)) return '';
  return t('player.notice.skipped', { parts: surahName(waiting.surah) });
}
