/*
 * Runs a whole session on a made-up model and checks both the events and the diagnostics. The
 * audio is a code: the samples of a frame carry the number of the word spoken in it, and the model
 * turns that number into a high log probability. This exercises the real search, following and
 * final report without a speech model, but it needs the built Arabic data.
 */
import { expect, test } from 'vitest';
import type { SessionEvent } from '../../session/events';
import { normalizeArabic, words } from './arabic';
import { createSoruneSession } from './create';
import type { TrackerDiagnostic } from './tracker';

const RATE = 16_000;
/** Frames of model output a second; a word lasts a second. */
const FRAMES = 10;

/** The last surahs, and a vocabulary with a piece for each of their words. */
function assets() {
  const { surahs } = require('../../../data/built/layers/ar.json') as { surahs: string[][] };
  const quran = surahs
    .slice(90)
    .flatMap((ayahs, s) =>
      ayahs.map((text_uthmani, a) => ({ surah: s + 91, ayah: a + 1, text_uthmani, surah_name: `${s + 91}` })),
    );
  const spelled = quran.map(({ text_uthmani }) => words(normalizeArabic(text_uthmani)));
  // The blank comes first and so gets id 0. A frame filled with 0 is thus both silence for the
  // tracker and blank for the model, while a word's id is at least 1 and loud.
  const pieces = ['<blank>', ...new Set(spelled.flat().map((word) => `▁${word}`))];
  const ids = spelled.map((verse) => verse.map((word) => pieces.indexOf(`▁${word}`)));
  const quranCtcTokens = Object.fromEntries(
    quran.map(({ surah, ayah }, i) => [`${surah}:${ayah}:${ayah}`, ids[i]]),
  );
  return { quran, quranCtcTokens, vocab: Object.fromEntries(pieces.entries()), blankId: 0 };
}

test('the text engine finds a surah, follows it and reports at the end what was recited', async () => {
  const given = assets();
  const size = Object.keys(given.vocab).length;
  // Each frame's samples hold the number of its piece.
  const run = async (samples: Float32Array) => {
    const timeSteps = Math.floor(samples.length / (RATE / FRAMES));
    const logprobs = new Float32Array(timeSteps * size).fill(-12);
    // One frame is 1600 samples, and its first sample names the piece. Small whole numbers survive
    // a Float32Array exactly, so the value can serve as an index.
    for (let t = 0; t < timeSteps; t++) logprobs[t * size + samples[(t * RATE) / FRAMES]] = -0.01;
    return { logprobs, timeSteps, vocabSize: size };
  };
  const told: TrackerDiagnostic[] = [];
  const session = createSoruneSession({ run }, given, {
    onDiagnostic: (kind, payload) => kind === 'tracker' && told.push(payload as TrackerDiagnostic),
  });

  const sounds = [1, 2, 3, 4].flatMap((ayah) => given.quranCtcTokens[`112:${ayah}:${ayah}`]);
  // Nine frames of a word and one blank make its second; the blank keeps a repeated word from
  // merging with the one before. The 20 blank frames at the end are 2 s of silence, past the 1.2 s
  // that the presets set as finalSilenceSec.
  const frames = [...sounds.flatMap((id) => [...Array(9).fill(id), 0]), ...Array(2 * FRAMES).fill(0)];
  const events: SessionEvent[] = [];
  // Feeds 0.1 s at a time and waits for each result, so the session sees the chunks in order.
  for (const id of frames) events.push(...(await session.feed(new Float32Array(RATE / FRAMES).fill(id))));

  const matches = events.flatMap((event) =>
    event.type === 'verse_match' ? [`${event.surah}:${event.ayah}`] : [],
  );
  expect(matches.slice(0, 4)).toEqual(['112:1', '112:2', '112:3', '112:4']);
  const sequence = events.find((event) => event.type === 'final_sequence');
  expect(sequence?.verses[0]).toMatchObject({ surah: 112, ayah: 1 });

  // Why it did so can be followed from the outside.
  const first = (type: string) => told.find((diagnostic) => diagnostic.type === type);
  // Compares whole entries, so an additional field in a candidate's figures would fail here.
  expect(first('discovery_cycle')?.candidates).toContainEqual({
    ref: '112:1',
    kind: 'single',
    stageA: expect.any(Number),
    acoustic: expect.any(Number),
    acousticMargin: expect.any(Number),
    lengthFit: expect.any(Number),
    fusion: expect.any(Number),
    feasible: true,
  });
  expect(first('commit')).toMatchObject({ ref: '112:1', origin: 'discovery', is_continuation: false });
  const decided = told.filter(({ type, from_ref }) => type === 'advance_decision' && from_ref === '112:2');
  expect(decided).toMatchObject([{ to_ref: '112:3', action: 'armed', reason: 'final word reached' }]);
  const held = told.filter(({ type, ref }) => type === 'pending_emission' && ref === '112:3');
  // Matching against an array also checks its length: there must be exactly these two entries, in
  // this order.
  expect(held).toMatchObject([
    { action: 'armed', fresh_samples: 0 },
    { action: 'confirmed', matched_indices: [2, 3] },
  ]);

  expect(() => createSoruneSession({ run }, null)).toThrow('assets: vocab, ctcTokens, quran ...');
});
