import { quranPacks, translationPack } from '@/core/content/list';
import { log } from '@/core/document/log';
import type { SystemMove } from '@/core/player/follower';
import { isNews, type NowPlaying, nowPlaying } from '@/core/player/now-playing';
import type { Recited } from '@/core/player/recitation';
import { type PlayerControl, runCommand, type SoundEvent, SystemHold } from '@/core/player/system-hold';
import { createI18n } from '@/core/text/i18n';
import { onHeadphonesOut } from '@/src/platform/headphones';
import { onMediaCommand, showNowPlaying, stayAwake } from '@/src/platform/media';
import { settings } from '@/src/state/settings';

/** Lets the recitation live with the rest of the phone: calls, headphones, other players, the lock screen. */
export function besideSystem(control: PlayerControl) {
  const hold = new SystemHold(control);
  const i18n = createI18n();
  let shown: NowPlaying | null = null;
  let shownAt = 0;
  let gap = false;

  const happened = (event: SoundEvent) => {
    const did = hold.tell(event);
    if (did) log('now-playing-system', { event, did });
  };
  onHeadphonesOut(() => happened('headphones-out'));
  onMediaCommand((command) => {
    log('now-playing-command', { action: command.action });
    runCommand(command, control);
  });

  return {
    /** Something outside the app has stopped or started the sound. */
    moved: (move: SystemMove) => happened(move),

    /** To be told of all that changes. */
    heed({ player, pack }: Recited) {
      hold.status(player.status);
      const silent = player.gap && player.status === 'playing';
      if (silent !== gap) stayAwake(silent);
      gap = silent;

      const heard = quranPacks().find(({ id }) => id === pack);
      const { rate } = settings.read().quran.player;
      const next = heard ? nowPlaying(player, { heard, translation: translationPack(), rate }, i18n) : null;
      if (!isNews(shown, next, Date.now() - shownAt)) return;
      shown = next;
      shownAt = Date.now();
      showNowPlaying(next);
    },
  };
}
