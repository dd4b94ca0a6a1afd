import { expect, test } from 'vitest';
import type { SessionEvent } from '../session/events';
import { normalizeArabic, words } from './arabic';
import { createSoruneSession } from './create';

const RATE = 16_000;
/** Frames of model output a second; a word lasts a second. */
const FRAMES = 10;

/** The last surahs, and a vocabulary with a piece for each of their words. */
function assets() {
  const { surahs } = require('../../data/built/layers/ar.json') as { surahs: string[][] };
  const quran = surahs
    .slice(90)
    .flatMap((ayahs, s) =>
      ayahs.map((text_uthmani, a) => ({ surah: s + 91, ayah: a + 1, text_uthmani, surah_name: `${s + 91}` })),
    );
  const spelled = quran.map(({ text_uthmani }) => words(normalizeArabic(text_uthmani)));
  const pieces = ['<blank>', ...new Set(spelled.flat().map((word) => `▁${word}`))];
  const ids = spelled.map((verse) => verse.map((word) => pieces.indexOf(`▁${word}`)));
  const quranCtcTokens = Object.fromEntries(
    quran.map(({ surah, ayah }, i) => [`${surah}:${ayah}:${ayah}`, ids[i]]),
  );
  return { quran, quranCtcTokens, vocab: Object.fromEntries(pieces.entries()), blankId: 0 };
}

test('the text engine finds a surah, follows it and tells at its end what was recited', async () => {
  const given = assets();
  const size = Object.keys(given.vocab).length;
  // Each frame's samples hold the number of its piece.
  const run = async (samples: Float32Array) => {
    const timeSteps = Math.floor(samples.length / (RATE / FRAMES));
    const logprobs = new Float32Array(timeSteps * size).fill(-12);
    for (let t = 0; t < timeSteps; t++) logprobs[t * size + samples[(t * RATE) / FRAMES]] = -0.01;
    return { logprobs, timeSteps, vocabSize: size };
  };
  const session = createSoruneSession({ run }, given);

  const sounds = [1, 2, 3, 4].flatMap((ayah) => given.quranCtcTokens[`112:${ayah}:${ayah}`]);
  const frames = [...sounds.flatMap((id) => [...Array(9).fill(id), 0]), ...Array(2 * FRAMES).fill(0)];
  const events: SessionEvent[] = [];
  for (const id of frames) events.push(...(await session.feed(new Float32Array(RATE / FRAMES).fill(id))));

  const matches = events.flatMap((event) =>
    event.type === 'verse_match' ? [`${event.surah}:${event.ayah}`] : [],
  );
  expect(matches.slice(0, 4)).toEqual(['112:1', '112:2', '112:3', '112:4']);
  const sequence = events.find((event) => event.type === 'final_sequence');
  expect(sequence?.verses[0]).toMatchObject({ surah: 112, ayah: 1 });
  expect(() => createSoruneSession({ run }, null)).toThrow('assets: vocab, ctcTokens, quran ...');
});
