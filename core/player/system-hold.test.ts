import { expect, test } from 'vitest';
import { QURAN_PACKS } from '@/core/content/built-in-voices';
import { createI18n } from '@/core/text/i18n';
import { readCommand, runCommand } from './commands';
import { nowPlayingInfo, shouldPublish } from './now-playing';
import { IDLE_PLAYER_STATE, type PlayerStatus } from './state';
import { type SoundEvent, SystemHold } from './system-hold';

function start(status: PlayerStatus = 'playing') {
  let now = 0;
  const did: string[] = [];
  const become = (next: PlayerStatus, isInCall = false) => {
    status = next;
    hold.status(next, isInCall);
  };
  const control = {
    status: () => status,
    pause: () => become('paused'),
    toggle: () => become(status === 'playing' ? 'paused' : 'playing'),
    stop: () => become('idle'),
    stepSurah: (offset: number) => did.push(`surah ${offset}`),
    seekMs: (ms: number) => did.push(`seek ${ms}`),
  };
  const hold: SystemHold = new SystemHold(control, () => now);
  return { control, hold, become, did, status: () => status, wait: (ms: number) => (now += ms) };
}

type Step = [wait: number, event: SoundEvent | 'play' | 'pause in call', answer: string, mayResume?: boolean];

test.each<[string, Step[], PlayerStatus]>([
  [
    'a call, told twice',
    [
      [0, 'interruption-began', 'hold'],
      [600, 'pause', ''],
      [60_000, 'interruption-ended', 'resume'],
    ],
    'playing',
  ],
  [
    'a call that leaves it quiet, and a system that starts it at once',
    [
      [0, 'interruption-began', 'hold'],
      [9000, 'interruption-ended', '', false],
      [1000, 'resume', ''],
    ],
    'paused',
  ],
  [
    'the same, started later from outside',
    [
      [0, 'interruption-began', 'hold'],
      [9000, 'interruption-ended', '', false],
      [4000, 'resume', 'resume'],
    ],
    'playing',
  ],
  [
    'a second call while the first is held',
    [
      [0, 'interruption-began', 'hold'],
      [2500, 'interruption-began', ''],
      [9000, 'interruption-ended', ''],
    ],
    'paused',
  ],
  [
    'headphones pulled out, some time after a pause from the lock screen, and played on from there',
    [
      [0, 'pause', 'hold'],
      [9000, 'play', ''],
      [9000, 'headphones-out', 'pause'],
      [9000, 'resume', 'resume'],
    ],
    'playing',
  ],
  [
    'headphones pulled out in a call, after which the system would start it aloud, and the user does later',
    [
      [0, 'pause', 'hold'],
      [9000, 'headphones-out', ''],
      [9000, 'resume', ''],
      [100, 'resume', ''],
      [9000, 'resume', 'resume'],
    ],
    'playing',
  ],
  [
    'headphones pulled out, played again, and then a call',
    [
      [0, 'headphones-out', 'pause'],
      [0, 'play', ''],
      [0, 'interruption-began', 'hold'],
      [0, 'interruption-ended', 'resume'],
    ],
    'playing',
  ],
  [
    'a call in which the user plays and pauses it, and after which the system starts it',
    [
      [0, 'pause', 'hold'],
      [9000, 'play', ''],
      [9000, 'pause in call', ''],
      [9000, 'resume', ''],
    ],
    'paused',
  ],
  ['another player for good', [[0, 'focus-lost', 'pause']], 'paused'],
])('%s', (_, steps, end) => {
  const { hold, wait, become, status } = start();
  for (const [ms, event, answer, mayResume] of steps) {
    wait(ms);
    if (event === 'play') become('playing');
    else if (event === 'pause in call') become('paused', true);
    else expect(hold.system(event, mayResume)).toBe(answer);
  }
  expect(status()).toBe(end);
});

test.each<[unknown, PlayerStatus, PlayerStatus | string]>([
  [{ action: 'play' }, 'paused', 'playing'],
  [{ action: 'play' }, 'idle', 'idle'],
  [{ action: 'pause' }, 'playing', 'paused'],
  [{ action: 'pause' }, 'loading', 'idle'],
  [{ action: 'stop' }, 'ended', 'idle'],
  [{ action: 'next' }, 'playing', 'surah 1'],
  [{ action: 'previous' }, 'error', 'error'],
  [{ action: 'toggle' }, 'loading', 'idle'],
  [{ action: 'toggle' }, 'paused', 'playing'],
  [{ action: 'seek', positionMs: '5' }, 'paused', 'seek 5'],
  [{ action: 'seek' }, 'paused', 'paused'],
  [{ action: 'louder' }, 'playing', 'playing'],
  ['stop', 'playing', 'playing'],
])('the command %j while %s gives %s', (told, before, after) => {
  const { control, did, status } = start(before);
  const command = readCommand(told);
  if (command) runCommand(command, control);
  expect(did[0] ?? status()).toBe(after);
});

test('the lock screen is told anew only when it would show something untrue', () => {
  const [heard, , translation] = QURAN_PACKS;
  const player = {
    ...IDLE_PLAYER_STATE,
    status: 'playing',
    surah: 112,
    ayah: 2,
    positionMs: 5000,
    durationMs: 19_000,
  } as const;
  const of = (change: object) =>
    nowPlayingInfo({ ...player, ...change }, { heard, translation, rate: 1.5 }, createI18n());
  const shown = of({});
  expect(shown).toMatchObject({ title: 'Al-Ikhlaas · ayah 2 of 4', artist: 'Idris Rovask', advancing: true });
  expect(of({ voice: 'translation' })).toMatchObject({ artist: 'Yusuf Tolan', advancing: false });
  expect(of({ status: 'idle' })).toBeNull();
  expect(of({ status: 'error' })).toMatchObject({ playing: false });
  expect(shouldPublish(shown, of({ positionMs: 6500 }), 1000)).toBe(false);
  expect(shouldPublish(shown, of({ positionMs: 8100 }), 1000)).toBe(true);
  expect(shouldPublish(shown, of({ status: 'paused' }), 0)).toBe(true);
  expect(shouldPublish(shown, null, 0)).toBe(true);
  expect(shouldPublish(null, null, 0)).toBe(false);
});
