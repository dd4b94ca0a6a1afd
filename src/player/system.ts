import { quranPacks, translationVoice } from '@/core/content/list';
import { log } from '@/core/document/log';
import { runCommand } from '@/core/player/commands';
import type { SystemMove } from '@/core/player/follower';
import { type NowPlayingInfo, nowPlayingInfo, shouldPublish } from '@/core/player/now-playing';
import type { RecitationState } from '@/core/player/recitation';
import type { PlayerStatus } from '@/core/player/state';
import { type PlayerControl, type SoundEvent, SystemHold } from '@/core/player/system-hold';
import { onNowPlayingCommand, publishNowPlaying, stayAwake } from '@/src/platform/media';
import { soundBegins } from '@/src/platform/one-sound';
import { onPhoneAudio } from '@/src/platform/phone-audio';
import { settings } from '@/src/state/settings';
import { phoneTexts } from '@/src/state/texts';
import { focusFollowStatus, onFocusEvent } from './focus';

const ON_FOCUS = {
  lost: 'focus-lost',
  interrupted: 'interruption-began',
  back: 'interruption-ended',
} as const;

/** Lets the recitation live with the rest of the phone: calls, headphones, other players, the lock screen. */
export function connectToSystemAudio(control: PlayerControl) {
  const hold = new SystemHold(control);
  const i18n = phoneTexts();
  let shown: NowPlayingInfo | null = null;
  let shownAt = 0;
  let gap = false;
  let status: PlayerStatus = 'idle';

  const happened = (event: SoundEvent, mayResume = true) => {
    const did = hold.system(event, mayResume);
    if (did) log('now-playing-system', { event, did });
  };
  /** Another sound of the app begins. As after a call that leaves it quiet, only the listener goes on from here. */
  const giveWay = () => {
    happened('interruption-began');
    happened('interruption-ended', false);
    control.pause(); // also what is still on its way
  };
  onPhoneAudio(happened);
  onFocusEvent((event) => {
    if (event === 'denied') control.pause();
    else happened(ON_FOCUS[event]);
  });
  onNowPlayingCommand((command) => {
    log('now-playing-command', { action: command.action });
    runCommand(command, control);
  });

  return {
    /** Something outside the app has stopped or started the sound. */
    moved: (move: SystemMove) => happened(move),

    /** To be told of all that changes. */
    heed({ player, pack }: RecitationState) {
      // Only a change counts: what is told while a pause is on its way still says that it plays.
      if (player.status !== status) {
        status = player.status;
        hold.status(status);
        focusFollowStatus(status);
      }
      if (player.status === 'playing') soundBegins(giveWay);
      const silent = player.gap && player.status === 'playing';
      if (silent !== gap) stayAwake(silent);
      gap = silent;

      const heard = quranPacks().find(({ id }) => id === pack);
      const { rate } = settings.read().quran.player;
      const next = heard
        ? nowPlayingInfo(player, { heard, translation: translationVoice(), rate }, i18n)
        : null;
      if (!shouldPublish(shown, next, Date.now() - shownAt)) return;
      shown = next;
      shownAt = Date.now();
      publishNowPlaying(next);
    },
  };
}
