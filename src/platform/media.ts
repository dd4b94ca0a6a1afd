import { type AudioPlayer, type AudioStatus, createAudioPlayer } from 'expo-audio';
import { log } from '@/core/document/log';
import { readCommand } from '@/core/player/commands';
import type { NowPlayingInfo } from '@/core/player/now-playing';
import { runDueTimers } from './background-timers';
import { phoneControls } from './car';
import { endPlayer } from './end-player';
import type {
  MediaPlayer,
  OnNowPlayingCommand,
  OpenMedia,
  PublishNowPlaying,
  StayAwake,
} from './media.types';

let lastPlayed: AudioPlayer | null = null;

export const openMedia = ((notify) => {
  const player = createAudioPlayer(null, { updateInterval: 100 });
  let source: 'none' | 'loading' | 'ready' | 'ended' | 'released' = 'none';
  let buffered = false;

  const updates = player.addListener('playbackStatusUpdate', (status: AudioStatus & { error?: unknown }) => {
    // From before a pause: it would count as a start from the lock screen.
    const isLate = status.playing && !player.playing;
    runDueTimers();
    if (source === 'released') return; // by one of the timers
    const { isLoaded, duration, playbackState, didJustFinish, playing, isBuffering } = status;
    if (source === 'none') {
      // After a call Android resumes a player, even if it was paused meanwhile.
      if (playing) player.pause();
      return;
    }
    // Whenever a sound has to load, as after a jump, the library gives the audio focus back: a call wouldn't pause it any
    // more. While it plays, `play` only asks for the focus again.
    if (buffered && !isBuffering && player.playing) player.play();
    buffered = isBuffering;
    const ended = didJustFinish || playbackState === 'ended';
    if (status.error) {
      source = 'none';
      notify.failed(String(status.error));
    } else if (source === 'loading') {
      // An event of the previous source, which also tells that `load` has paused it.
      if (!isLoaded || !(duration > 0) || ended || duration !== player.duration) return;
      source = 'ready';
      notify.ready(Math.round(duration * 1000));
      if (!isLate) notify.sounds(playing); // another app, or the lock screen, can have paused it while it loaded
    } else if (!ended) {
      source = 'ready';
      // Each jump makes a player buffer, also a paused one.
      if (typeof playing === 'boolean' && !isBuffering && !isLate) notify.sounds(playing);
    } else if (source === 'ready') {
      source = 'ended'; // some phones report the end several times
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
      lastPlayed = player;
      player.play();
      // What comes next is published before it plays, when its player could not be shown yet. While the recitation is
      // paused, an ayah that another screen plays has no place there.
      if (published?.playing && onLockScreen !== player) publishNowPlaying(published);
    },
    pause: () => player.pause(),
    seek: (ms) => player.seekTo(ms / 1000),
    setRate: (rate) => player.setPlaybackRate(rate, 'high'),
    // Only pauses, since the player always needs a source.
    unload: () => {
      source = 'none';
      player.pause();
    },
    positionMs: () => Math.round(player.currentTime * 1000),
    release: () => {
      source = 'released';
      updates.remove();
      if (lastPlayed === player) lastPlayed = null;
      if (onLockScreen === player) onLockScreen = null;
      endPlayer(player);
    },
  } satisfies MediaPlayer;
}) satisfies OpenMedia;

let onLockScreen: AudioPlayer | null = null;
let published: NowPlayingInfo | null = null;

/** Also keeps long sounds playing: without these controls Android stops them some minutes after the screen is off. */
export const publishNowPlaying = ((info) => {
  published = info;
  phoneControls?.nowPlaying?.(info ? JSON.stringify(info) : '');
  if (!info || !lastPlayed) {
    onLockScreen?.clearLockScreenControls();
    onLockScreen = null;
    return;
  }
  const { title, artist, album } = info;
  const metadata = { title, artist, albumTitle: album };
  if (onLockScreen === lastPlayed) return onLockScreen.updateLockScreenMetadata(metadata);
  try {
    lastPlayed.setActiveForLockScreen(true, metadata, { showSeekForward: true, showSeekBackward: true });
    onLockScreen = lastPlayed;
  } catch (error) {
    // Android starts no service for an app that has been left for a while. The next ayah tries it again.
    log('now-playing-failed', error);
  }
}) satisfies PublishNowPlaying;

/**
 * Handles the app's own lock screen controls, which can also change the surah. The player library's controls act on the
 * player itself, which then notifies `sounds`.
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
let isAwake = false;

/** Plays silence: while the app is in the background, timers only run if something plays. */
export const keepAppRunning = ((awake, onSystemMove) => {
  isAwake = awake;
  if (!awake) return silence?.pause();
  if (!silence) {
    const player = createAudioPlayer(require('@/src/assets/audio/silence.mp3'), { updateInterval: 100 });
    player.loop = true;
    player.addListener('playbackStatusUpdate', ({ isLoaded }) => {
      runDueTimers();
      if (!isLoaded || player.playing === isAwake) return;
      // A call has paused it, or has ended.
      if (!isAwake) player.pause();
      onSystemMove(isAwake ? 'pause' : 'resume');
    });
    silence = player;
  }
  silence.play();
}) satisfies StayAwake;
