import type { NowPlayingCommand } from '@/core/player/commands';
import type { OnNowPlayingCommand, OpenMedia, PublishNowPlaying, StayAwake } from './media.types';

/** Pauses the app in other tabs when this one starts to play, as a phone does with other apps. */
const tabs = new BroadcastChannel('velmo.sound');
/** Whether this tab is the playing one. It notifies the others only once: with each file it could stop a newer one. */
let isHeard = false;
tabs.addEventListener('message', () => {
  isHeard = false;
});

export const openMedia = ((notify) => {
  const audio = new Audio();
  const hush = () => {
    audio.pause();
    if (loaded) notify.sounds(false); // at its end a sound fires no `pause` event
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
  // A sound also pauses when it ends.
  on('pause', () => !audio.ended && notify.sounds(false));

  return {
    load: (address) => {
      loaded = true;
      ready = false;
      audio.src = address;
      audio.currentTime = 0; // else it begins where the one before was to, if that hasn't loaded yet
    },
    play: () => {
      // The browser refuses until the user has touched the page. A new source also rejects this, which is fine.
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

/** Not needed: a browser keeps a page with sound running. */
export const keepAppRunning = (() => {}) satisfies StayAwake;
