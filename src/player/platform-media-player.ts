import { log } from '@/core/document/log';
import { PlaybackFollower, type SystemMove } from '@/core/player/playback-follower';
import type { MediaHandlers, MediaPlayerPort, TimersPort } from '@/core/player/ports';
import type { OpenMedia } from '@/src/platform/media.types';

/** Wraps one of the phone's players. Opens it at the first load, and sets the speed once a sound is ready. */
export function platformMediaPlayer(
  open: OpenMedia,
  timers: TimersPort,
  onSystemMove: (move: SystemMove) => void,
  mayPlay = () => true,
): MediaPlayerPort {
  let handlers: MediaHandlers | null = null;
  let file = '';
  let ready = false;
  let rate = 1;
  /** The target of a seek that hasn't arrived yet. */
  let seekTarget: number | null = null;

  const follower = new PlaybackFollower(
    timers,
    (move) => {
      log('media-system', { file, move });
      onSystemMove(move);
    },
    () => media?.pause(),
  );

  const events = {
    ready: (durationMs: number) => {
      ready = true;
      media?.setRate(rate);
      log('media-ready', { file, durationMs });
      handlers?.onReady?.(durationMs);
    },
    ended: () => {
      follower.ended();
      log('media-ended', { file });
      handlers?.onEnded();
    },
    failed: (reason: string) => {
      follower.ended();
      log('media-error', { file, reason });
      handlers?.onError(reason);
    },
    sounds: (now: boolean) => ready && follower.sounds(now),
  };
  let media: ReturnType<OpenMedia> | null = null;

  return {
    load: (address, nextHandlers) => {
      media ??= open(events);
      file = address.split('/').slice(-2).join('/');
      handlers = nextHandlers;
      ready = false;
      seekTarget = null;
      follower.asked('load');
      media.load(address);
    },
    play: () => {
      if (!mayPlay()) return log('media-focus-denied', { file });
      follower.asked('play');
      media?.play();
    },
    pause: () => {
      follower.asked('pause');
      media?.pause();
    },
    // Doesn't wait until the sound is ready: its beginning would be heard before the jump.
    seek: (ms) => {
      seekTarget = ms;
      const arrived = () => {
        if (seekTarget === ms) seekTarget = null;
      };
      media?.seek(ms).then(arrived, (error) => {
        log('media-seek-error', error);
        arrived();
      });
    },
    setRate: (next) => {
      rate = next;
      if (ready) media?.setRate(next);
    },
    stop: () => {
      handlers = null;
      ready = false;
      follower.asked('stop');
      media?.unload();
    },
    position: () => (ready ? (seekTarget ?? media?.positionMs() ?? null) : null),
    release: () => {
      handlers = null;
      media?.release();
      media = null;
    },
  };
}
