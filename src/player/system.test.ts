import { expect, test, vi } from 'vitest';
import { IDLE_PLAYER_STATE, type PlayerStatus } from '@/core/player/state';
import type { PhoneAudio } from '@/src/platform/phone-audio.types';
import { connectToSystemAudio } from './system';

const phone = vi.hoisted(() => ({ tell: (_: PhoneAudio) => {} }));
vi.mock('@/src/platform/phone-audio', () => ({
  onPhoneAudio: (notify: typeof phone.tell) => {
    phone.tell = notify;
  },
}));

/** Giving up what was awaited is told before the pause itself: the player still says that it plays. */
test('while another surah is awaited, a recitation goes on after a call, but not after pulled headphones', () => {
  vi.stubGlobal('navigator', {});
  let status: PlayerStatus = 'playing';
  const tell = () =>
    system.heed({ player: { ...IDLE_PLAYER_STATE, status, surah: 2, ayah: 5 }, pack: 'rovask' } as never);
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
  for (const [event, end] of [
    ['interruption-began', 'playing'],
    ['headphones-out', 'paused'],
  ] as const) {
    phone.tell(event);
    expect(status).toBe('paused');
    system.moved('resume'); // the phone starts the sound
    expect(status).toBe(end);
  }
});
