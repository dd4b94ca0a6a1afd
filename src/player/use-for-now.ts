import { prayersAt } from '@/core/document/updaters';
import { type ForNowPick, playlistForNow } from '@/core/player/for-now';
import { READY_PLAYLISTS, type ReadyPlaylist } from '@/core/player/playlists';
import { todayAt } from '@/core/prayer/civil-date';
import { tryCalculate } from '@/core/prayer/day';
import { useView } from '@/src/state/use-view';

/** The playlist that suits the hour, and why. */
export function useForNow(): { now: ForNowPick; list: ReadyPlaylist } {
  const now = useView((at, settings) => {
    const context = settings.setupComplete ? tryCalculate(() => prayersAt(at, settings)) : null;
    return playlistForNow(context, at, todayAt(at, settings));
  });
  return { now, list: READY_PLAYLISTS.find(({ id }) => id === now.id) ?? READY_PLAYLISTS[0] };
}
