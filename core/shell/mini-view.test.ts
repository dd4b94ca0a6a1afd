import { expect, test } from 'vitest';
import { QURAN_PACKS } from '@/core/content/built-in-voices';
import type { PackProgress } from '@/core/content/pack-downloads';
import { IDLE_PLAYER_STATE } from '@/core/player/state';
import { createI18n } from '@/core/text/i18n';
import { type MiniInput, type MiniView, miniView } from './mini-view';

const PLAYING = {
  ...IDLE_PLAYER_STATE,
  status: 'playing',
  surah: 36,
  ayah: 12,
  positionMs: 0,
  durationMs: 90_000,
} as const;
const COMING = { current: { name: '18.mp3', received: 50, bytes: 200 } } as PackProgress;
const next = { from: 36, surah: 37, ayah: 1, since: 0 };

const view = (input: Partial<MiniInput>) =>
  miniView(
    {
      player: IDLE_PLAYER_STATE,
      waiting: null,
      nextWait: null,
      pack: QURAN_PACKS[0],
      progress: null,
      streaming: false,
      ...input,
    },
    createI18n(),
  );

test.each<[string, Partial<MiniInput>, Partial<MiniView> | null]>([
  ['nothing', {}, null],
  [
    'a surah',
    { player: PLAYING },
    { sign: 'pause', title: 'Yaseen · ayah 12', detail: 'Idris Rovask · 2 min left', steps: true },
  ],
  [
    'a playlist',
    { player: { ...PLAYING, queue: { id: 'x', label: 'Mine', index: 2, count: 5 } } },
    { detail: 'Mine · 3 of 5', opens: { n: '36', ayah: '12', from: 'playlist' } },
  ],
  ['a silence to recite in', { player: { ...PLAYING, gap: true } }, { sign: 'play', steps: true }],
  ['a surah that streams', { player: PLAYING, streaming: true }, { detail: 'Playing as it downloads · 0%' }],
  [
    'one on its way',
    { waiting: { surah: 18, ayah: 1, why: 'coming' }, progress: COMING },
    { sign: 'spinner', title: 'Al-Kahf', detail: 'Getting it ready · 25%', retry: false, opens: null },
  ],
  [
    'one that can’t be had',
    { waiting: { surah: 18, ayah: 1, why: 'offline' } },
    { sign: 'download', detail: 'Al-Kahf is not on this phone, and there is no connection.', retry: true },
  ],
  [
    'what plays before what waits',
    { player: PLAYING, waiting: { surah: 18, ayah: 1, why: 'failed' } },
    { sign: 'pause', retry: false },
  ],
  [
    'a surah that follows late',
    { player: { ...PLAYING, status: 'ended' }, nextWait: { ...next, why: 'coming' } },
    { sign: 'spinner', title: 'As-Saaffaat', retry: false, opens: { n: '37', ayah: '1', from: 'listening' } },
  ],
  ['one that doesn’t', { nextWait: { ...next, why: 'full' } }, { sign: 'download', retry: true }],
])('the small player tells of %s', (_, input, expected) => {
  if (expected) expect(view(input)).toMatchObject(expected);
  else expect(view(input)).toBeNull();
});
