import { SAMPLE_RATE } from '../config';
import type { CorpusJson } from '../quran/corpus';
import { type SessionSettings, ZipformerSession } from '../session/session';
import { DEFAULT_ZIPFORMER_IO } from '../sound/model-io';
import type { RunnerOutput } from '../sound/runner';
import { encodePhonemes } from '../sound/spelling';
import { BLANK_ID, VOCAB_SIZE } from '../sound/tokens';

/** Samples of one output frame, of which there are 25 a second. */
const FRAME = SAMPLE_RATE / 25;
/** Frames that a sound lasts; the last is silent, so that the same sound can follow. */
const SOUND = 5;
const SURE = Math.log(0.96);
const UNLIKELY = Math.log(0.04 / (VOCAB_SIZE - 1));

/** Recited sounds, or seconds of silence. */
export type Spoken = string | number;

/** Makes sound for `sessionWithoutModel`: each frame's samples name the class that the model would hear in it. */
export function speak(...spoken: Spoken[]): Float32Array {
  const frames = spoken.flatMap((one) => {
    if (typeof one === 'number') return Array<number>(Math.round(one * 25)).fill(BLANK_ID);
    const ids = encodePhonemes(one);
    if (!ids) throw new Error(`"${one}" can't be said`);
    return ids.flatMap((id) => [...Array<number>(SOUND - 1).fill(id), BLANK_ID]);
  });
  const samples = new Float32Array(frames.length * FRAME);
  for (const [i, id] of frames.entries())
    samples.fill(id === BLANK_ID ? 0 : id + 1, i * FRAME, (i + 1) * FRAME);
  return samples;
}

/** A session for tests that hears what `speak` says, without mistakes. */
export function sessionWithoutModel(corpus: CorpusJson, settings?: SessionSettings) {
  const runner = {
    io: DEFAULT_ZIPFORMER_IO,
    accept: async (frames: Float32Array[]) => heard(frames),
    reset() {},
  };
  const session = new ZipformerSession(runner, corpus, undefined, settings);
  let rest: number[] = [];
  session.fbank = {
    acceptWaveform(samples) {
      const all = [...rest, ...Array.from(samples)];
      const whole = Math.floor(all.length / FRAME);
      rest = all.slice(whole * FRAME);
      return Array.from({ length: whole }, (_, i) => Float32Array.of(all[i * FRAME]));
    },
    inputFinished: () => [],
    reset() {
      rest = [];
    },
  };
  return session;
}

/** What a model would make of sound that `speak` made. */
export const hear = (sound: Float32Array) =>
  heard(Array.from({ length: sound.length / FRAME }, (_, i) => sound.subarray(i * FRAME)));

function heard(frames: readonly Float32Array[]): RunnerOutput {
  const logProbs = new Float32Array(frames.length * VOCAB_SIZE).fill(UNLIKELY);
  for (const [i, [sample]] of frames.entries())
    logProbs[i * VOCAB_SIZE + (sample === 0 ? BLANK_ID : sample - 1)] = SURE;
  return { logProbs, frames: frames.length };
}
