// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { MINUTE_MS, SECOND_MS } from '@/core/numbers';
import { IDLE_PLAYER_STATE, type PlayerStatus, type WaitReason } from '@/core/player/state';
import { claimSound } from '@/src/platform/claim-sound';
import type { PhoneAudio } from '@/src/platform/phone-audio.types';
import { stored } from '@/src/state/stored';
import { connectToSystemAudio } from './system';

const phone = vi.hoisted(() => ({ tell: (_: PhoneAudio) => {} }));
vi.mock('@/src/platform/phone-audio', () => ({
  isInCall: () => false,
  onPhoneAudio: (notify: typeof phone.tell) => {
    phone.tell = notify;
  },
}));

/**
 * A recitation while another surah is awaited. A pause first cancels the waiting request, which is reported before the
 * pause, while the status is still "playing".
 */
function reciting() {
  vi.stubGlobal('navigator', {});
  let status: PlayerStatus = 'playing';
  const tell = () =>
    system.onStateChange({
      player: { ...IDLE_PLAYER_STATE, status, surah: 2, ayah: 5 },
      pack: 'rovask',
    } as never);
  const become = (next: PlayerStatus) => {
    tell();
    status = next;
    tell();
  };
  const system = connectToSystemAudio({
    status: () => status,
    pause: () => become('paused'),
    toggle: () => become(status === 'playing' ? 'paused' : 'playing'),
    stop: () => become('idle'),
    stepSurah: () => 0,
    seekMs: () => {},
  });
  tell();
  return { system, status: () => status };
}

test('while another surah is awaited, the recitation resumes after a call, unless headphones were pulled out in it', () => {
  const { system, status } = reciting();
  for (const [events, end] of [
    [['interruption-began'], 'playing'],
    [['interruption-began', 'headphones-out'], 'paused'],
  ] as const) {
    for (const event of events) phone.tell(event);
    expect(status()).toBe('paused');
    system.onSystemMove('resume'); // the phone starts the sound
    expect(status()).toBe(end);
  }
});

test.each([
  ['headphones pulled out', () => phone.tell('headphones-out')],
  ['an adhan', () => claimSound(() => {})],
])('an awaited surah is cancelled by %s: it would play aloud, or cut the adhan off', (_, happen) => {
  const pause = vi.fn();
  const { onStateChange } = connectToSystemAudio({
    status: () => 'idle',
    pause,
    toggle: () => {},
    stop: () => {},
    stepSurah: () => 0,
    seekMs: () => {},
  });
  onStateChange({ player: IDLE_PLAYER_STATE, waiting: { surah: 2, ayah: 1, why: 'coming' } } as never);
  happen();
  expect(pause).toHaveBeenCalled();
});

test('an adhan that begins while another surah is awaited pauses the recitation, and is heard itself', () => {
  const { status } = reciting();
  const closeAdhan = vi.fn();
  claimSound(closeAdhan);
  expect(status()).toBe('paused');
  expect(closeAdhan).not.toHaveBeenCalled();
});

test('the recitation gives way to an adhan that the phone calls, and not to other notices', () => {
  const { status } = reciting();
  const arm = (at: number) =>
    stored('velmo.adhan.plan').update(() => [{ key: '2026-05-05:asr', at, sound: 'adhan', lat: 0, lng: 0 }]);
  arm(Date.now() + MINUTE_MS);
  phone.tell('notice');
  expect(status()).toBe('playing');
  arm(Date.now() - SECOND_MS);
  phone.tell('notice');
  expect(status()).toBe('paused');
});

test('after an error the lock screen’s controls stay only while the app tries to go on', () => {
  const mediaSession = { playbackState: '', setActionHandler: () => {} };
  vi.stubGlobal('navigator', { mediaSession });
  vi.stubGlobal('MediaMetadata', class {});
  const { onStateChange } = connectToSystemAudio({} as never);
  const shown = (status: PlayerStatus, why?: WaitReason) => {
    const player = { ...IDLE_PLAYER_STATE, status, surah: 2, ayah: 5 };
    onStateChange({ player, waiting: why && { why }, pack: 'rovask' } as never);
    return mediaSession.playbackState;
  };
  const playing = [shown('playing'), shown('error'), shown('error', 'coming'), shown('error', 'offline')];
  expect(playing).toEqual(['playing', 'paused', 'paused', 'paused']);
  expect([shown('error', 'failed'), shown('error')]).toEqual(['none', 'none']);
});
