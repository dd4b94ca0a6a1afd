import { expect, test, vi } from 'vitest';
import { IDLE_PLAYER_STATE, type PlayerStatus } from '@/core/player/state';
import { besideSystem } from './system';

/** Giving up what was awaited is told before the pause itself: the player still says that it plays. */
test('a call is followed by the recitation, also when another surah was being waited for', () => {
  vi.stubGlobal('navigator', {});
  let status: PlayerStatus = 'playing';
  const tell = () =>
    system.heed({ player: { ...IDLE_PLAYER_STATE, status, surah: 2, ayah: 5 }, pack: 'rovask' } as never);
  const become = (next: PlayerStatus) => {
    tell();
    status = next;
    tell();
  };
  const system = besideSystem({
    status: () => status,
    pause: () => become('paused'),
    toggle: () => become(status === 'playing' ? 'paused' : 'playing'),
    stop: () => become('idle'),
    stepSurah: () => 0,
    seekMs: () => {},
  });
  tell();
  system.moved('pause'); // the phone has stopped the sound
  expect(status).toBe('paused');
  system.moved('resume');
  expect(status).toBe('playing');
});
