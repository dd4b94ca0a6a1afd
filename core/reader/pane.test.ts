import { expect, test } from 'vitest';
import { IDLE_PLAYER_STATE, type PlayerState } from '@/core/player/state';
import { paneOpensAt } from './pane';

const playing: PlayerState = { ...IDLE_PLAYER_STATE, status: 'playing', surah: 18, ayah: 10 };
const queue = { id: 'sleep', label: 'Sleep', index: 0, count: 3 };
const place = (ayah: number) => ({ surah: 18, ayah });

test.each([
  ['follows the recitation as a visit', playing, null, { n: '18', ayah: '10', visit: '1' }],
  ['reads on where reading stopped', playing, place(10), { n: '18', ayah: '10' }],
  ['counts a surah not begun as its first ayah', { ...playing, ayah: 0 }, place(1), { n: '18', ayah: '1' }],
  ['knows a playlist', { ...playing, queue }, place(10), { n: '18', ayah: '10', from: 'playlist' }],
  ['leaves a silent player alone', { ...playing, status: 'paused' as const }, null, { n: '18' }],
  ['leaves another surah alone', { ...playing, surah: 36 }, null, { n: '18' }],
])('the reader pane %s', (_, player, resume, opened) => {
  expect(paneOpensAt({ n: '18' }, player, resume)).toEqual(opened);
});

test('a place that was asked for wins over the playing one', () => {
  for (const asked of [
    { n: '18', play: '1' },
    { n: '18', keep: 'late' },
  ])
    expect(paneOpensAt(asked, playing, null)).toBe(asked);
});
