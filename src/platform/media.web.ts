import type { NowPlayingCommand } from '@/core/player/commands';
import type { OnNowPlayingCommand, OpenMedia, PublishNowPlaying, StayAwake } from './media.types';

/** A browser lets all its tabs sound at once. Here the one that begins last is heard, as on a phone. */
const tabs = new BroadcastChannel('velmo.sound');
/** Whether it is this tab. It tells the others once, not with each file: that could silence one that began meanwhile. */
let isHeard = false;
tabs.addEventListener('message', () => {
  isHeard = false;
});

export const openMedia = ((notify) => {
  const audio = new Audio();
  const hush = () => {
    audio.pause();
    if (loaded) notify.sounds(false); // a sound at its very end tells of no pause
  };
  tabs.addEventListener('message', hush);
  audio.preload = 'auto';
  let loaded = false;
  let ready = false;

  const on = (event: keyof HTMLMediaElementEventMap, run: () => void) =>
    audio.addEventListener(event, () => loaded && run());
  on('canplay', () => {
    if (ready) return;
    ready = true;
    notify.ready(Math.round(audio.duration * 1000));
    notify.sounds(!audio.paused);
  });
  on('ended', () => isHeard && notify.ended());
  on('error', () => {
    loaded = false;
    notify.failed(audio.error?.message || `code ${audio.error?.code}`);
  });
  on('play', () => {
    if (audio.paused) return; // another tab began first
    if (!isHeard) tabs.postMessage('play');
    isHeard = true;
    notify.sounds(true);
  });
  // At its end a sound is paused, too.
  on('pause', () => !audio.ended && notify.sounds(false));

  return {
    load: (address) => {
      loaded = true;
      ready = false;
      audio.src = address;
    },
    play: () => {
      // Refused before the first touch of a page; a new source breaks it off.
      audio.play().catch((error) => error.name === 'NotAllowedError' && notify.sounds(false));
    },
    pause: () => audio.pause(),
    seek: async (ms) => {
      audio.currentTime = ms / 1000;
    },
    setRate: (rate) => {
      audio.defaultPlaybackRate = rate;
      audio.playbackRate = rate;
    },
    unload: () => {
      loaded = false;
      audio.pause();
      audio.removeAttribute('src');
      audio.load();
    },
    positionMs: () => Math.round(audio.currentTime * 1000),
    release: () => {
      tabs.removeEventListener('message', hush);
      loaded = false;
      audio.pause();
      audio.removeAttribute('src');
      audio.load();
    },
  };
}) satisfies OpenMedia;

export const publishNowPlaying = ((info) => {
  const { mediaSession } = navigator;
  if (!mediaSession) return;
  if (!info) {
    mediaSession.metadata = null;
    mediaSession.playbackState = 'none';
    return;
  }
  const { title, artist, album, playing, positionMs, durationMs, rate } = info;
  mediaSession.metadata = new MediaMetadata({ title, artist, album });
  mediaSession.playbackState = playing ? 'playing' : 'paused';
  const duration = durationMs / 1000;
  if (duration > 0)
    mediaSession.setPositionState({
      duration,
      playbackRate: rate,
      position: Math.min(positionMs / 1000, duration),
    });
}) satisfies PublishNowPlaying;

const ACTIONS: Partial<Record<MediaSessionAction, Exclude<NowPlayingCommand['action'], 'seek'>>> = {
  play: 'play',
  pause: 'pause',
  stop: 'stop',
  nexttrack: 'next',
  previoustrack: 'previous',
};

export const onNowPlayingCommand = ((run) => {
  const { mediaSession } = navigator;
  if (!mediaSession) return () => {};
  const names = Object.keys(ACTIONS) as (keyof typeof ACTIONS)[];
  for (const name of names) {
    const action = ACTIONS[name];
    mediaSession.setActionHandler(name, () => action && run({ action }));
  }
  mediaSession.setActionHandler('seekto', ({ seekTime = 0 }) =>
    run({ action: 'seek', positionMs: seekTime * 1000 }),
  );
  return () => {
    for (const name of [...names, 'seekto' as const]) mediaSession.setActionHandler(name, null);
  };
}) satisfies OnNowPlayingCommand;

/** A browser that plays sound stays awake. */
export const stayAwake = (() => {}) satisfies StayAwake;
