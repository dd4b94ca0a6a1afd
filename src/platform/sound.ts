import { createAudioPlayer, setAudioModeAsync } from 'expo-audio';
import { endPlayer } from './end-player';
import type { EnsureAudioMode, OpenSound } from './sound.types';
import { soundFocus } from './sound-focus';

export const openSound = ((source, notify) => {
  const player = createAudioPlayer(source, { updateInterval: 100 });
  const updates = player.addListener('playbackStatusUpdate', (status) =>
    notify({
      loaded: status.isLoaded && status.duration > 0,
      durationMs: Math.round(status.duration * 1000),
      positionMs: Math.round(status.currentTime * 1000),
      finished: status.didJustFinish,
    }),
  );
  return {
    play: () => player.play(),
    pause: () => player.pause(),
    seek: (ms) => player.seekTo(ms / 1000),
    release: () => {
      updates.remove();
      endPlayer(player);
    },
  };
}) satisfies OpenSound;

let modeAsked = false;

export const ensureAudioMode = ((failed) => {
  if (modeAsked) return;
  modeAsked = true;
  setAudioModeAsync({
    playsInSilentMode: true,
    shouldPlayInBackground: true,
    // With its own module for the audio focus, the app's players must not request it as well.
    interruptionMode: soundFocus ? 'mixWithOthers' : 'doNotMix',
    allowsRecording: false,
  }).catch(failed);
}) satisfies EnsureAudioMode;
