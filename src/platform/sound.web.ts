import { Asset } from 'expo-asset';
import type { EnsureAudioMode, OpenSound } from './sound.types';

// The browser by itself tells the position only four times a second, too seldom for words that follow a voice.
const EVERY_MS = 100;

export const openSound = ((source, notify) => {
  const audio = new Audio(addressOf(source));
  const status = (finished = false) =>
    notify({
      loaded: audio.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA && audio.duration > 0,
      durationMs: Math.round((audio.duration || 0) * 1000),
      positionMs: Math.round(audio.currentTime * 1000),
      finished,
    });
  const timer = setInterval(() => !audio.paused && status(), EVERY_MS);
  audio.onloadeddata = () => status();
  audio.onseeked = () => status();
  audio.onended = () => status(true);
  return {
    // Before the first touch of a page it must stay silent.
    play: () => void audio.play().catch(() => {}),
    pause: () => audio.pause(),
    seek: async (ms) => {
      audio.currentTime = ms / 1000;
    },
    release: () => {
      clearInterval(timer);
      audio.onloadeddata = audio.onseeked = audio.onended = null;
      audio.pause();
      audio.removeAttribute('src');
    },
  };
}) satisfies OpenSound;

/** A browser has no such mode. */
export const ensureAudioMode = (() => {}) satisfies EnsureAudioMode;

function addressOf(source: number | string) {
  if (typeof source === 'number') return Asset.fromModule(source).uri;
  return /^[\w-]+$/.test(source) ? `/sounds/${source}.mp3` : source;
}
