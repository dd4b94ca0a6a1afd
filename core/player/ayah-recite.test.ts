import { expect, test } from 'vitest';
import { QURAN_PACKS } from '@/core/content/built-in-voices';
import type { PackProgress } from '@/core/content/pack-downloads';
import { AyahRecite, type Recital, wordSpan } from './ayah-recite';
import { fakeAudio, filesOf } from './fake-audio';
import { readTimings, type TimingsFile } from './timings';

const timings = readTimings(require('../../data/built/timings/rovask.json') as TimingsFile);

function start(here: number[]) {
  const stage = fakeAudio((address) => timings.cues(Number(address)).at(-1)?.endMs);
  const told: Recital[] = [];
  const asked: number[] = [];
  let status: PackProgress['status'] = 'idle';
  let quiet = 0;
  const recite = new AyahRecite({
    pack: () => QURAN_PACKS[0],
    files: () => filesOf(here),
    downloads: {
      add: (_, [surah]) => {
        asked.push(surah);
        status = 'running';
      },
      progress: () => ({ status }) as PackProgress,
      forget: () => false,
    },
    timings: { read: () => timings, open: async () => true },
    media: () => stage.media(''),
    timers: stage.timers,
    silenceOthers: () => {
      quiet += 1;
    },
    notify: (recital) => told.push(recital),
  });
  const stops = (next: PackProgress['status']) => {
    status = next;
    recite.downloadMoved();
  };
  return { ...stage, recite, told, asked, stops, quiet: () => quiet };
}

test('ayahs are recited from the first to the last, with the next one shown a little early', () => {
  const { recite, advance, heard, quiet } = start([1]);
  void recite.play(1, 1, 2);
  expect(recite.recital).toMatchObject({ status: 'playing', key: '1:1' });
  expect(quiet()).toBe(1);
  advance(5800);
  expect(recite.recital.word).toEqual({ ayah: 1, word: 4 });
  advance(100);
  expect(recite.recital.word).toEqual({ ayah: 2, word: 1 });
  advance(5800);
  expect(recite.recital).toMatchObject({ status: 'idle', key: '', word: null });
  expect(heard).toEqual(['1@0']);

  recite.toggle(1, 2, 3);
  recite.toggle(1, 2, 2);
  expect(recite.recital.status).toBe('idle');
});

test('a surah that is missing is fetched, and a failure is told', () => {
  const here: number[] = [];
  const { recite, asked, stops, heard } = start(here);
  void recite.play(112, 1, 1);
  expect(recite.recital).toMatchObject({ status: 'fetching', key: '112:1' });
  expect(asked).toEqual([112]);
  here.push(112);
  stops('running');
  expect(heard).toEqual(['112@0']);

  void recite.play(113, 1, 1);
  stops('offline');
  expect(recite.recital).toMatchObject({ status: 'idle', failed: true });
  void recite.play(112, 9, 9);
  expect(recite.recital.failed).toBe(true);
});

test('single words are said, and those after a repeat or a sign are found', () => {
  const { recite, advance, heard, quiet } = start([2]);
  const words = timings.words(2, 2);
  expect(recite.sayWords(2, 2, 3, 2)).toBe(true); // the fourth, and the sign after it
  expect(heard).toEqual([`2@${words[3][0]}`]);
  expect(quiet()).toBe(1);
  advance(words[4][0] - words[3][0] + 100);
  expect(recite.recital).toMatchObject({ status: 'playing', key: '2:2@3', word: null });
  advance(100);
  expect(recite.recital.status).toBe('idle');
  expect(recite.sayWords(3, 1, 0, 1)).toBe(false);

  const again = [0, 1, 2, 3, 4, 5].map((at) => [at * 100, [1, 2, 3, 2, 3, 4][at]] as const);
  const cue = { startMs: 0, endMs: 900 };
  expect(wordSpan(again, cue, 2, 3)).toEqual({ startMs: 100, endMs: 500 });
  expect(wordSpan(again, cue, 4, 9)).toEqual({ startMs: 500, endMs: 900 });
});
