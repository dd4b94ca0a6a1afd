import { Asset } from 'expo-asset';
import type { EnsureAudioMode, OpenSound } from './sound.types';

// The browser's own events come only four times a second, too seldom to highlight words.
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
    // The browser refuses until the user has touched the page.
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

/** Browsers have no such mode. */
export const ensureAudioMode = (() => {}) satisfies EnsureAudioMode;

function addressOf(source: number | string) {
  if (typeof source === 'number') return Asset.fromModule(source).uri;
  return /^[\w-]+$/.test(source) ? `/sounds/${source}.mp3` : source;
}
