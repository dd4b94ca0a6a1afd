import { type AudioPlayer, type AudioStatus, createAudioPlayer } from 'expo-audio';
import { log } from '@/core/document/log';
import { readCommand } from '@/core/player/commands';
import { phoneControls } from './car';
import type { Media, OnNowPlayingCommand, OpenMedia, PublishNowPlaying, StayAwake } from './media.types';
import { wakeTimers } from './steady-timers';

/** The player that sounded last: it stands on the lock screen. */
let shown: AudioPlayer | null = null;

export const openMedia = ((notify) => {
  const player = createAudioPlayer(null, { updateInterval: 100 });
  let source: 'none' | 'loading' | 'ready' | 'ended' = 'none';

  const updates = player.addListener('playbackStatusUpdate', (status: AudioStatus & { error?: unknown }) => {
    wakeTimers();
    const { isLoaded, duration, playbackState, didJustFinish, playing, isBuffering } = status;
    if (source === 'none') {
      // The system lets a player go on after a call, even one that was stopped meanwhile.
      if (playing) player.pause();
      return;
    }
    const ended = didJustFinish || playbackState === 'ended';
    if (status.error) {
      source = 'none';
      notify.failed(String(status.error));
    } else if (source === 'loading') {
      if (!isLoaded || !(duration > 0) || ended) return; // of the source before it
      source = 'ready';
      notify.ready(Math.round(duration * 1000));
    } else if (!ended) {
      source = 'ready';
      if (typeof playing === 'boolean') notify.sounds(playing || isBuffering);
    } else if (source === 'ready') {
      source = 'ended'; // told more than once by some phones
      notify.ended();
    }
  });

  return {
    load: (address) => {
      source = 'loading';
      player.pause();
      player.replace(address);
    },
    play: () => {
      shown = player;
      player.play();
    },
    pause: () => player.pause(),
    seek: (ms) => player.seekTo(ms / 1000),
    setRate: (rate) => player.setPlaybackRate(rate, 'high'),
    // It can't be left without a source.
    unload: () => {
      source = 'none';
      player.pause();
    },
    positionMs: () => Math.round(player.currentTime * 1000),
    release: () => {
      source = 'none';
      updates.remove();
      if (shown === player) shown = null;
      player.remove();
    },
  } satisfies Media;
}) satisfies OpenMedia;

let active: AudioPlayer | null = null;

/** Without this, Android ends the sound some minutes after the screen has gone dark. */
export const publishNowPlaying = ((info) => {
  phoneControls?.nowPlaying?.(info ? JSON.stringify(info) : '');
  if (!info || !shown) {
    active?.clearLockScreenControls();
    active = null;
    return;
  }
  const { title, artist, album } = info;
  const metadata = { title, artist, albumTitle: album };
  if (active === shown) return active.updateLockScreenMetadata(metadata);
  active = shown;
  active.setActiveForLockScreen(true, metadata, { showSeekForward: true, showSeekBackward: true });
}) satisfies PublishNowPlaying;

/**
 * The lock screen of the player acts on the player itself, which then tells that it sounds, or not. Only the app's own
 * controls ask the app, for another surah, too.
 */
export const onNowPlayingCommand = ((run) => {
  const heard = phoneControls?.addListener('phoneCommand', (told) => {
    const command = readCommand(told);
    if (command) run(command);
    else log('now-playing-bad-command', told);
  });
  return () => heard?.remove();
}) satisfies OnNowPlayingCommand;

let silence: AudioPlayer | null = null;

/** Timers rest while no screen is open, unless something plays. */
export const stayAwake = ((awake) => {
  if (!awake) return silence?.pause();
  if (!silence) {
    silence = createAudioPlayer(require('@/src/assets/audio/silence.mp3'), { updateInterval: 100 });
    silence.loop = true;
    silence.addListener('playbackStatusUpdate', wakeTimers);
  }
  silence.play();
}) satisfies StayAwake;
