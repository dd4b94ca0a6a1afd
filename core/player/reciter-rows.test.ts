import { expect, test } from 'vitest';
import { QURAN_PACKS } from '@/core/content/built-in-voices';
import type { PackProgress } from '@/core/content/pack-downloads';
import { createI18n } from '@/core/text/i18n';
import { reciterRow } from './reciter-rows';

const [PACK] = QURAN_PACKS;

const row = (have: number, progress: Partial<PackProgress> = {}) =>
  reciterRow(
    {
      pack: PACK,
      hasFile: (name) => parseInt(name, 10) <= have,
      manifest: null,
      progress: { status: 'idle', done: 3, total: 116, whole: true, ...progress } as PackProgress,
      freeBytes: 50_000_000,
    },
    createI18n(),
  );

test.each<[number, Partial<PackProgress>, string, 'stop' | 'retry' | null, boolean]>([
  [0, {}, 'Each surah downloads the first time it is played', null, true],
  [57, {}, '57 of 114 surahs on this phone', null, true],
  [114, {}, 'On this phone', null, false],
  [3, { status: 'running' }, 'Downloading 3 of 114 · tap to stop', 'stop', false],
  [3, { status: 'running', whole: false }, '3 of 114 surahs on this phone', null, true],
  [
    57,
    { status: 'full' },
    'Stopped: no room on this phone. Free up 222 MB, then tap to try again.',
    'retry',
    true,
  ],
  [114, { status: 'offline' }, 'On this phone', null, false],
])('a reciter with %i surahs, %j', (have, progress, detail, action, gets) => {
  expect(row(have, progress)).toMatchObject({ detail, action });
  expect(row(have, progress).downloadLabel !== '').toBe(gets);
});
