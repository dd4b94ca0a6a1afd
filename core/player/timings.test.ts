import { expect, test } from 'vitest';
import { wordAt } from '@/core/content/packs';
import { SURAHS } from '@/core/quran/surahs';
import { ayahWords } from '@/core/quran/units';
import { readTimings, type TimingsFile } from './timings';

const VOICES = ['rovask', 'delmir-kasvel', 'ur-tolan'].map((id) =>
  readTimings(require(`../../data/built/timings/${id}.json`) as TimingsFile),
);
const [rovask, delmirKasvel, urTolan] = VOICES;

test.each(VOICES)('$id says every ayah after the one before, and every word once at least', (voice) => {
  for (const { number, ayahs } of SURAHS) {
    const cues = voice.cues(number);
    expect(cues).toHaveLength(ayahs);
    let last = 0;
    let lastWord = 0;
    for (const [at, { startMs, endMs }] of cues.entries()) {
      if (startMs < last || endMs <= startMs) throw new Error(`${voice.id} ${number}:${at + 1}`);
      last = endMs;
      const words = voice.words(number, at + 1);
      if (voice === urTolan) continue;
      if (new Set(words.map(([, word]) => word)).size !== ayahWords(number, at + 1))
        throw new Error(`${voice.id} ${number}:${at + 1} has other words`);
      for (const [ms] of words) {
        if (ms < lastWord || ms >= endMs) throw new Error(`${voice.id} ${number}:${at + 1} at ${ms}`);
        lastWord = ms;
      }
    }
  }
});

test('known places: a first word that comes early, signs, a reciter who goes back, words at once', () => {
  expect(rovask.cues(1).slice(0, 3)).toEqual([
    { startMs: 0, endMs: 6090 },
    { startMs: 6090, endMs: 11_680 },
    { startMs: 11_680, endMs: 16_300 },
  ]);
  expect(rovask.cues(2).at(-1)?.endMs).toBe(7_264_120);
  expect(urTolan.cues(1)[1]).toEqual({ startMs: 5147, endMs: 11_181 });
  expect(rovask.words(1, 2)[0]).toEqual([6025, 1]);

  const order = (voice: typeof rovask, surah: number, ayah: number) =>
    voice.words(surah, ayah).map(([, word]) => word);
  expect(order(rovask, 2, 2)).toEqual([1, 2, 3, 4, 6, 8, 9]);
  expect(order(rovask, 2, 14).slice(8, 14)).toEqual([9, 10, 11, 7, 8, 9]);
  expect(order(rovask, 2, 26)[0]).toBe(2);
  const atOnce = delmirKasvel.words(2, 68);
  expect(wordAt(atOnce, atOnce[1][0])).toBe(5);
  expect(rovask.cues(115)).toEqual([]);
  expect(rovask.words(1, 9)).toEqual([]);
});
