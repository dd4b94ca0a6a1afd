import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createZipformerSession } from '@/recognition/session/create';
import { corpusJson, recited } from '@/recognition/testing/quran';
import { hear, speak } from '@/recognition/testing/speaker';
import { Listener } from '../listener';
import { ListenerRunner } from '../listener-runner';
import type { ListenerState } from '../listener-state';
import { buildTwinIndex } from '../twins';
import { bookOf } from '../word-book';
import { attachNative, NO_SESSION, NoTensor } from './attachment';
import { alignerOf, type ListenerModule, type NativeChunk, wrapListener } from './listener';
import { nativeRecogniser } from './recogniser';

const STEP = 7680;
const book = bookOf(corpusJson);

/** A phone's listener that hears what is said here, with the model of the tests. */
function phone() {
  const chunks: (NativeChunk & { sound: Float32Array })[] = [];
  const runs: Float32Array[] = [];
  const tellers: Record<string, (event: { message?: string }) => void> = {};
  let seq = 0;
  let rest: Float32Array = new Float32Array();
  let pcm: Float32Array | null = null;
  const module: ListenerModule = {
    load: async () => {},
    reset: () => {
      chunks.length = 0;
      runs.length = 0;
    },
    resetAfter: () => {},
    nextChunk: () => {
      const chunk = chunks.shift();
      if (chunk) {
        runs.push(chunk.sound);
        pcm = chunk.sound;
      }
      return chunk;
    },
    startMic: async () => 48_000,
    stopMic: () => {},
    feed: () => {},
    finish: async () => {
      runs.push(rest, new Float32Array(2 * 16_000));
      return 2;
    },
    take: (logProbs) => {
      const sound = runs.shift();
      if (!sound) return null;
      const heard = hear(sound);
      logProbs.set(heard.logProbs);
      return {
        frames: heard.frames,
        vocab: heard.logProbs.length / heard.frames,
        encoderFrames: 0,
        encoderDim: 0,
      };
    },
    keepPcm: () => {},
    takePcm: (samples) => {
      if (pcm) samples.set(pcm);
      return pcm !== null;
    },
    addListener: (event, notify) => {
      tellers[event] = notify;
      return { remove: () => delete tellers[event] };
    },
    setCosts: () => {},
    alignGlobal: () => false,
    alignSemiGlobal: () => null,
  };
  const say = async (...spoken: Parameters<typeof speak>) => {
    const sound = speak(...spoken);
    let at = 0;
    for (; at + STEP <= sound.length; at += STEP) {
      seq += 1;
      chunks.push({ seq, runs: 1, ms: 20, waiting: 0, sound: sound.slice(at, at + STEP) });
      tellers.onReady?.({});
      await vi.advanceTimersByTimeAsync(480);
    }
    rest = sound.slice(at);
  };
  return { module, say, fail: (message: string) => tellers.onError?.({ message }) };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('with a native listener the recitation is followed as usual, up to the last sound', async () => {
  const { module, say, fail } = phone();
  const states: ListenerState[] = [];
  const listener = new Listener({
    open: async (onEvent) => {
      const options = { corpus: corpusJson, onEvent, debug: true, structural: false };
      const session = await createZipformerSession({ ...options, session: NO_SESSION, Tensor: NoTensor });
      return { ...nativeRecogniser(wrapListener(module), session), book, twins: buildTwinIndex() };
    },
    now: Date.now,
    notify: (state) => states.push(state),
  });
  const notAsked = async () => Promise.reject(new Error('the app’s own microphone'));
  const ear = new ListenerRunner(listener, { ask: async () => true, open: notAsked }, () => {});
  const recorded: number[] = [];
  const recorder = { tap: (sound: Float32Array) => recorded.push(sound.length), sink: () => {} };

  expect(await ear.start({ passage: null, policy: {}, recorder })).toBe('listening');
  await say(0.5, recited(112, 1, 4));
  expect(listener.state).toMatchObject({ surah: 112, ayah: 4, modelMs: 20 });
  await ear.stop();
  expect(listener.state.matched.map(({ ayah }) => ayah)).toEqual([1, 2, 3, 4]);
  expect(new Set(recorded)).toEqual(new Set([STEP]));

  await ear.start({ passage: null, policy: {} });
  fail('the microphone is gone');
  await vi.advanceTimersByTimeAsync(480);
  expect(listener.state).toMatchObject({ phase: 'error', error: 'feed' });
});

test('missing outputs are counted, and inner frames are passed on only if all outputs have them', async () => {
  const session = await createZipformerSession({ corpus: corpusJson, session: NO_SESSION, Tensor: NoTensor });
  const run = { logProbs: Float32Array.of(1, 2), frames: 1 };
  const inner = { encoder: Float32Array.of(5), encoderFrames: 1 };
  const runs = [run, { ...run, ...inner }, { ...run, ...inner }, { ...run, ...inner }];
  const missing: number[] = [];
  const attachment = attachNative(session, { take: () => runs.shift() ?? null }, (n) => missing.push(n));
  const take = (count: number) => {
    attachment.expect(count);
    return session.runner.accept(session.fbank.acceptWaveform(new Float32Array(0)));
  };
  expect(await take(0)).toEqual({ logProbs: new Float32Array(0), frames: 0 });
  expect(await take(2)).toEqual({ logProbs: Float32Array.of(1, 2, 1, 2), frames: 2 });
  expect(await take(3)).toMatchObject({ frames: 2, encoder: Float32Array.of(5, 5), encoderFrames: 2 });
  expect([missing, attachment.underruns]).toEqual([[1], 1]);
});

test("the native alignment gets the costs once, and returns null for what it can't read", () => {
  const asked: unknown[] = [];
  const { module } = phone();
  const align = alignerOf({
    ...module,
    setCosts: (_, size) => asked.push(['costs', size]),
    alignSemiGlobal: (_, window) => {
      asked.push(window.length);
      return [3, 0.5, 1, 2, 0];
    },
  });
  const table = { matrix: new Float32Array(4), size: 2 } as never;
  const [query, ref] = [Uint8Array.of(1), Uint8Array.of(1, 0, 1)];
  expect(align.semi(query, ref, 0, 2, table, 0.5)).toMatchObject({ cost: 3, refEnd: 2 });
  expect(align.semi(query, ref, 2, 1, table, 0.5)).toMatchObject({ queryStart: 0 });
  expect(align.global(query, ref, 0, 2, { matrix: [] } as never)).toBeNull();
  expect(asked).toEqual([['costs', 2], 2, 0]);
});
