import { quranPacks, translationVoice } from '@/core/content/list';
import { log } from '@/core/document/log';
import { runCommand } from '@/core/player/commands';
import { type NowPlayingInfo, nowPlayingInfo, shouldPublish } from '@/core/player/now-playing';
import type { SystemMove } from '@/core/player/playback-follower';
import type { RecitationState } from '@/core/player/recitation';
import { isActive, type PlayerNotice, type PlayerStatus } from '@/core/player/state';
import { type PlayerControl, type SoundEvent, SystemHold } from '@/core/player/system-hold';
import { claimSound } from '@/src/platform/claim-sound';
import { keepAppRunning, onNowPlayingCommand, publishNowPlaying } from '@/src/platform/media';
import { endOtherSounds, isInCall, onPhoneAudio } from '@/src/platform/phone-audio';
import { settings } from '@/src/state/settings';
import { phoneTexts } from '@/src/state/texts';
import { isAdhanNow } from './adhan-call';
import { focusFollowStatus, onFocusEvent } from './focus';

const ON_FOCUS = {
  lost: 'focus-lost',
  interrupted: 'interruption-began',
  back: 'interruption-ended',
} as const;

/** Connects the recitation to the rest of the phone: calls, headphones, other players, the lock screen. */
export function connectToSystemAudio(control: PlayerControl) {
  const hold = new SystemHold(control);
  const i18n = phoneTexts();
  let shown: NowPlayingInfo | null = null;
  let shownAt = 0;
  let gap = false;
  let status: PlayerStatus = 'idle';
  let isAwaited = false;
  let notice: PlayerNotice | null = null;

  const handle = (event: SoundEvent, mayResume = true) => {
    const did = hold.system(event, mayResume);
    if (did) log('now-playing-system', { event, did });
  };
  /** Pauses for another sound of the app. Only the user can resume, as after a call that ends without "resume". */
  const pauseForOtherSound = () => {
    handle('interruption-began');
    handle('interruption-ended', false);
    control.pause(); // also cancels what waits for its file
  };
  onPhoneAudio((event, mayResume) => {
    if (event === 'notice') {
      // Android would only turn the recitation down under it.
      if (isAdhanNow()) pauseForOtherSound();
      return;
    }
    handle(event, mayResume);
    if (event === 'headphones-out') control.pause(); // cancels what waits for its file: it would play aloud
  });
  onFocusEvent((event) => {
    if (event === 'denied') control.pause();
    else handle(ON_FOCUS[event]);
  });
  onNowPlayingCommand((command) => {
    log('now-playing-command', { action: command.action });
    runCommand(command, control);
  });

  return {
    /** Call this when something outside the app has paused or started the sound. */
    onSystemMove: (move: SystemMove) => handle(move),

    /** Call this on every change of the recitation. */
    onStateChange({ player, waiting, nextWait, pack }: RecitationState) {
      // From now on another sound, such as the adhan, cancels the request, which would cut it off otherwise.
      const isComing = waiting?.why === 'coming';
      if (isComing && !isAwaited) claimSound(pauseForOtherSound);
      isAwaited = isComing;
      // Only a new status counts: until a pause has arrived, other changes still come with "playing".
      if (player.status !== status) {
        status = player.status;
        hold.status(status, isInCall());
        focusFollowStatus(status);
        if (status === 'playing') claimSound(pauseForOtherSound);
      }
      // At night nothing is to follow the recitation.
      if (player.notice !== notice && player.notice?.kind.startsWith('sleep')) endOtherSounds();
      notice = player.notice;
      const silent = player.gap && player.status === 'playing';
      if (silent !== gap) keepAppRunning(silent, handle);
      gap = silent;

      const heard = quranPacks().find(({ id }) => id === pack);
      const { rate } = settings.read().quran.player;
      // Once the app no longer tries to go on, the lock screen's play button would do nothing.
      const why = (waiting ?? nextWait)?.why;
      const hasGivenUp = !isActive(player) && (!shown || why === 'failed' || why === 'full');
      const next =
        heard && !hasGivenUp
          ? nowPlayingInfo(player, { heard, translation: translationVoice(), rate }, i18n)
          : null;
      if (!shouldPublish(shown, next, Date.now() - shownAt)) return;
      shown = next;
      shownAt = Date.now();
      publishNowPlaying(next);
    },
  };
}
