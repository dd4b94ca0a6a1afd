import Module from 'node:module';
import { beforeEach, expect, test, vi } from 'vitest';
import type { NowPlayingInfo } from '@/core/player/now-playing';
import { backgroundTimers } from './background-timers';
import type { MediaPlayer } from './media.types';

const phone = vi.hoisted(() => ({
  notify: (_: object) => {},
  did: [] as string[],
  isLeft: false,
  playing: true,
}));

vi.mock('expo-audio', () => ({
  createAudioPlayer: () => {
    const note =
      (what: string) =>
      (...given: unknown[]) => {
        phone.did.push([what, ...given].join(' '));
      };
    return {
      currentTime: 1.2345,
      duration: 19.296,
      addListener: (_: string, notify: typeof phone.notify) => {
        phone.notify = notify;
        return { remove: note('deaf') };
      },
      get playing() {
        return phone.playing;
      },
      play: note('play'),
      pause: note('pause'),
      replace: note('replace'),
      remove: note('remove'),
      release: note('release'),
      setPlaybackRate: note('rate'),
      setActiveForLockScreen: (on: boolean) => {
        phone.did.push(`lock screen ${on}`);
        if (phone.isLeft) throw new Error('Not allowed to start service');
      },
      updateLockScreenMetadata: note('title'),
      clearLockScreenControls: note('clear'),
    };
  },
}));

const events: string[] = [];
let media: MediaPlayer;

beforeEach(async () => {
  const { openMedia } = await vi.importActual<typeof import('./media')>('./media.ts');
  events.length = 0;
  phone.playing = true;
  media = openMedia({
    ready: (ms) => events.push(`ready ${ms}`),
    ended: () => events.push('ended'),
    failed: (why) => events.push(`failed ${why}`),
    sounds: (now) => events.push(now ? 'sounds' : 'silent'),
  });
  phone.did.length = 0;
});

const LOADED = {
  isLoaded: true,
  duration: 19.296,
  playbackState: 'ready',
  playing: true,
  isBuffering: false,
};
const ENDED = { ...LOADED, playbackState: 'ended', playing: false };

test('on the phone each end is told once, also when the last ayah is heard again', () => {
  media.load('1.mp3');
  phone.notify({ ...LOADED, duration: 7200, playing: false }); // from the previous sound, which still played
  phone.notify({ ...ENDED, didJustFinish: true }); // from the previous sound
  phone.notify({ ...LOADED, isLoaded: false });
  phone.notify(LOADED);
  phone.notify({ ...ENDED, didJustFinish: true });
  phone.notify(ENDED);
  phone.notify(LOADED);
  phone.notify(ENDED);
  expect(events).toEqual(['ready 19296', 'sounds', 'ended', 'sounds', 'ended']);
  expect(media.positionMs()).toBe(1235);
});

test('after a jump, at which the phone’s player gives the audio focus back, a sound asks for it again', () => {
  media.load('1.mp3');
  phone.notify(LOADED);
  phone.did.length = 0;
  phone.notify({ ...LOADED, isLoaded: false, playbackState: 'buffering', isBuffering: true });
  phone.notify(LOADED);
  phone.notify(LOADED);
  expect(phone.did).toEqual(['play']);
});

test('a broken sound is told once, and one that the system starts after it was left is hushed', () => {
  media.load('1.mp3');
  phone.notify({ ...LOADED, error: 'no such file' });
  phone.notify({ ...LOADED, error: 'no such file', playing: false });
  expect(events).toEqual(['failed no such file']);
  media.unload();
  phone.did.length = 0;
  phone.notify(LOADED);
  expect(phone.did).toEqual(['pause']);
  expect(events).toHaveLength(1);
});

test('a sound that was paused while it loaded is silent; a jump then, for which the player loads, is no start, and no event from before', () => {
  media.load('1.mp3');
  phone.notify({ ...LOADED, playing: false });
  phone.playing = false;
  phone.notify(LOADED);
  phone.notify({ ...LOADED, isLoaded: false, playbackState: 'buffering', playing: false, isBuffering: true });
  expect(events).toEqual(['ready 19296', 'silent']);
});

test('a sound that is let go ends at once, which the phone’s `remove` alone doesn’t do', async () => {
  const { openSound } = await vi.importActual<typeof import('./sound')>('./sound.ts');
  for (const sound of [media, openSound('1.mp3', () => {})]) {
    phone.did.length = 0;
    sound.play();
    sound.release();
    expect(phone.did).toEqual(['play', 'deaf', 'pause', 'remove', 'release']);
  }
});

test('a sound that a timer lets go while it plays is asked for nothing more: the phone would throw', () => {
  media.load('1.mp3');
  phone.notify(LOADED);
  phone.did.length = 0;
  backgroundTimers.set(media.release, 0);
  phone.notify(LOADED);
  expect(phone.did.at(-1)).toBe('release');
});

test('the lock screen’s service, which keeps the sound on, starts with the sound: later the app may be in the background', async () => {
  const { openMedia, publishNowPlaying } = await vi.importActual<typeof import('./media')>('./media.ts');
  publishNowPlaying({ title: 'Al-Kahf', playing: true } as NowPlayingInfo);
  expect(phone.did).toEqual([]);
  media.play();
  expect(phone.did).toEqual(['play', 'lock screen true']);
  const translation = openMedia({ ready() {}, ended() {}, failed() {}, sounds() {} });
  for (const { play } of [translation, media]) {
    phone.did.length = 0;
    play();
    expect(phone.did).toEqual(['play', 'lock screen true']); // its buttons act on the player that is heard
  }
  publishNowPlaying(null);
  phone.did.length = 0;
  phone.isLeft = true;
  publishNowPlaying({ title: 'Maryam' } as NowPlayingInfo);
  phone.isLeft = false;
  publishNowPlaying({ title: 'Maryam' } as NowPlayingInfo);
  expect(phone.did).toEqual(['lock screen true', 'lock screen true']);
});

test('a call in a silence pauses the recitation, which would begin again in it', async () => {
  vi.spyOn(Module as unknown as { _load(): number }, '_load').mockReturnValueOnce(1); // the silent file
  const { keepAppRunning } = await vi.importActual<typeof import('./media')>('./media.ts');
  const moves: string[] = [];
  const rest = (awake: boolean) => keepAppRunning(awake, (move) => moves.push(move));
  const call = (is: boolean) => {
    phone.playing = !is;
    phone.notify({ ...LOADED, playing: !is });
  };
  rest(true);
  phone.playing = false;
  phone.notify({ ...LOADED, isLoaded: false, playbackState: 'idle', playing: false }); // the file can't be played
  expect(moves).toEqual([]);
  call(true);
  rest(false);
  call(false);
  expect(moves).toEqual(['pause', 'resume']);
  expect(phone.did.at(-1)).toBe('pause');
});
