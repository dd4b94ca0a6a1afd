import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { corpus, corpusJson, recited, wordsOf } from '@/recognition/testing/quran';
import { type Spoken, sessionWithoutModel, speak } from '@/recognition/testing/speaker';
import { Listener } from './listener';
import { ListenerRunner, type MicrophonePort } from './listener-runner';
import type { ListenerState } from './listener-state';
import { Resampler } from './resampler';
import { CHUNK_SAMPLES } from './sound-queue';
import { buildTwinIndex } from './twins';
import { bookOf } from './word-book';

const book = bookOf(corpusJson);
const twins = buildTwinIndex();

let states: ListenerState[];
let load: Promise<void>;
/** How long the model takes for its next step. */
let busyMs: number;

const makeListener = () =>
  new Listener({
    open: async (onEvent) => {
      await load;
      const session = sessionWithoutModel(corpusJson, { onEvent, debug: true, structural: false });
      const feed = session.feed.bind(session);
      session.feed = async (sound) => {
        if (busyMs > 0) await new Promise((done) => setTimeout(done, busyMs));
        busyMs = 0;
        return feed(sound);
      };
      return { session, book, twins };
    },
    now: Date.now,
    notify: (state) => states.push(state),
  });

beforeEach(() => {
  vi.useFakeTimers();
  states = [];
  load = Promise.resolve();
  busyMs = 0;
});
afterEach(() => void vi.useRealTimers());

/** In real time, a step of the recogniser after the other. */
async function say(listener: Listener, ...spoken: Spoken[]) {
  const sound = speak(...spoken);
  for (let at = 0; at < sound.length; at += CHUNK_SAMPLES) {
    listener.push(sound.slice(at, at + CHUNK_SAMPLES), 16_000);
    await vi.advanceTimersByTimeAsync(480);
  }
}

test('a recitation is found and followed word by word; a pause leaves no gap', async () => {
  const listener = makeListener();
  await listener.load();
  listener.begin();
  await say(listener, 0.4, recited(112, 1, 2));
  expect(listener.state).toMatchObject({ phase: 'listening', engine: 'located', surah: 112, ayah: 2 });
  expect(listener.state.lockSeconds).toBeGreaterThan(0);
  const { elapsedSeconds } = listener.state;

  listener.pause();
  await say(listener, recited(2, 1, 5)); // to somebody else
  expect(listener.state).toMatchObject({ phase: 'paused', surah: 112 });
  listener.resume();
  await say(listener, recited(112, 3, 4), 1);
  const { chunks, audioSeconds } = listener.state;
  expect(listener.state.elapsedSeconds).toBeLessThan(elapsedSeconds + 30);
  expect(audioSeconds).toBeCloseTo(chunks * 0.48);

  await listener.stop();
  expect(listener.state).toMatchObject({ phase: 'stopped', ayah: 4 });
  expect(listener.state.matched.map(({ ayah }) => ayah)).toEqual([1, 2, 3, 4]);
  expect(listener.state.ayahWords).toHaveLength(corpus.ayahWordCount(112, 4));
  const places = states.map(({ ayah, wordIndex }) => ayah * 100 + wordIndex).filter(Boolean);
  expect(places).toEqual([...places].sort((a, b) => a - b));
});

test('a mistake in an expected passage is reported, and listening goes on', async () => {
  const listener = makeListener();
  const rows: { kind: string; data: object }[] = [];
  listener.setRecorder({ tap: () => {}, sink: (row) => rows.push(row) });
  await listener.load();
  listener.setPassage({ surah: 2, ayah: 255, ayahEnd: 257 });
  listener.begin();
  await say(listener, 0.4, wordsOf(2, 255).toSpliced(19, 1).join(''), recited(2, 256, 257), 1);
  await listener.stop();
  const told = new Set(states.flatMap(({ prompt }) => prompt ?? []));
  expect([...told]).toMatchObject([{ kind: 'flag', ayah: 255, word: 18 }]); // after this word, and nothing else
  expect(listener.state.matched).toContainEqual(expect.objectContaining({ surah: 2, ayah: 257 }));
  expect(rows).toContainEqual(expect.objectContaining({ kind: 'prompt' }));
});

test("a long held sound doesn't count as a pause", async () => {
  const listener = makeListener();
  await listener.load();
  listener.setPassage({ surah: 93, ayah: 6, ayahEnd: 8 });
  listener.begin();
  const [first, held, last] = wordsOf(93, 7);
  await say(listener, 0.6, recited(93, 6), 0.4, first + held.slice(0, 2), 2.4, held.slice(2) + last, 0.4);
  await say(listener, recited(93, 8), 1);
  await listener.stop();
  expect(states.flatMap(({ prompt }) => prompt ?? [])).toEqual([]);
});

test("on a busy phone late sound isn't taken for silence, and all sound before the end counts", async () => {
  const listener = makeListener();
  await listener.load();
  listener.setPassage({ surah: 112, ayah: 1, ayahEnd: 4 });
  listener.begin();
  await say(listener, 0.6, recited(112, 1));
  busyMs = 30_000;
  await say(listener, recited(112, 2, 4));
  vi.setSystemTime(Date.now() + 9000); // the whole app was stuck
  await vi.advanceTimersByTimeAsync(300);
  expect(listener.state).toMatchObject({ phase: 'listening', ayah: 1 });
  const stopped = listener.stop();
  await vi.advanceTimersByTimeAsync(30_000);
  await stopped;
  expect(listener.state.recited.map(({ ayah }) => ayah)).toEqual([1, 2, 3, 4]);
  expect(states.filter(({ prompt }) => prompt)).toEqual([]);
});

test('a lost microphone ends in an error, and keeps what was heard', async () => {
  const listener = makeListener();
  await listener.load();
  listener.begin();
  await vi.advanceTimersByTimeAsync(9000); // until it is open
  await say(listener, 0.6, recited(112, 1, 2));
  listener.pause();
  await vi.advanceTimersByTimeAsync(9000);
  listener.resume();
  await say(listener, 0.5);
  expect(listener.state.phase).toBe('listening');
  await vi.advanceTimersByTimeAsync(6000);
  expect(listener.state).toMatchObject({ phase: 'error', error: 'gone', surah: 112, ayah: 2 });
  expect(listener.state.recited.map(({ ayah }) => ayah)).toEqual([1, 2]);
});

test('beginning again is no slide into an ayah that begins alike', async () => {
  const listener = makeListener();
  await listener.load();
  listener.setPassage({ surah: 109, ayah: 1, ayahEnd: 6 });
  listener.begin();
  await say(listener, 0.6, recited(109, 1, 5), 0.8, recited(109, 1, 6), 1);
  expect(states.filter(({ prompt }) => prompt?.kind === 'jump')).toEqual([]);
  expect(listener.state).toMatchObject({ ayah: 6, twin: null });
});

test("an ayah doesn't count as recited because another one sounds alike", async () => {
  const listener = makeListener();
  await listener.load();
  listener.setPassage({ surah: 79, ayah: 1, ayahEnd: 3 });
  listener.begin();
  await say(listener, 0.6, recited(79, 2), 0.8, recited(79, 3), 1);
  await listener.stop();
  expect(listener.state.matched[0]).toMatchObject({ ayah: 1 }); // as it seemed at first
  expect(listener.state.recited.map(({ ayah }) => ayah)).toEqual([2, 3]);
});

test.each([44_100, 48_000])('sound of %i Hz keeps its pitch over small buffers', (rate) => {
  const resampler = new Resampler();
  const wave = (at: number) => Math.sin(2 * Math.PI * 440 * at);
  const heard: number[] = [];
  for (let from = 0; from < rate * 10; from += 128) {
    const buffer = Float32Array.from({ length: 128 }, (_, i) => wave((from + i) / rate));
    heard.push(...resampler.take(buffer, rate));
  }
  expect(heard.findIndex((sample, i) => Math.abs(sample - wave(i / 16_000)) > 0.01)).toBe(-1);
  expect(Math.abs(heard.length - 160_000)).toBeLessThan(50);
});

/** Counts the microphones that are on. */
function makeEar(port: Partial<MicrophonePort> = {}) {
  const on = { now: 0, ever: 0, say: (_: Float32Array, __: number) => {} };
  const listener = makeListener();
  const microphone: MicrophonePort = {
    ask: async () => true,
    open: async (hear) => {
      on.say = hear;
      on.now++;
      on.ever++;
      return () => {
        on.now--;
      };
    },
    ...port,
  };
  return { ear: new ListenerRunner(listener, microphone, () => {}), listener, on };
}
const anywhere = { passage: null, policy: {} };

test('a microphone that opens but never gives sound ends in an error, and is turned off', async () => {
  const { ear, listener, on } = makeEar();
  expect(await ear.start(anywhere)).toBe('listening');
  await vi.advanceTimersByTimeAsync(4000);
  expect(listener.state.phase).toBe('listening');
  await vi.advanceTimersByTimeAsync(2000);
  expect(listener.state).toMatchObject({ phase: 'error', error: 'gone' });
  expect(on.now).toBe(0);
});

test('no microphone stays on after a stop, in any phase', async () => {
  let loaded = () => {};
  load = new Promise((done) => {
    loaded = done;
  });
  const { ear, listener, on } = makeEar();
  const left = ear.start(anywhere);
  await vi.advanceTimersByTimeAsync(10);
  expect(listener.state.phase).toBe('loading');
  await ear.stop();
  loaded();
  expect(await left).toBe('left');
  expect(on.ever).toBe(0);

  const both = [ear.start(anywhere), ear.start(anywhere)];
  expect(await Promise.all(both)).toEqual(['left', 'listening']);
  expect(on).toMatchObject({ now: 1, ever: 1 });
  ear.pause();
  expect(on.now).toBe(0);
  const resumed = ear.resume();
  const stopped = ear.stop();
  await Promise.all([resumed, stopped]);
  expect(on.now).toBe(0);
  expect(listener.state.phase).toBe('stopped');

  await ear.start(anywhere);
  listener.fail('feed', new Error('broken'));
  expect(on.now).toBe(0);
});

test('the microphone is off while the user is in another app, and listening goes on when they return', async () => {
  const { ear, listener, on } = makeEar();
  await ear.start({ passage: { surah: 112, ayah: 1, ayahEnd: 4 }, policy: {} });
  await say(listener, 0.6, recited(112, 1, 2));
  ear.setAppShown(false);
  expect(on.now).toBe(0);
  await vi.advanceTimersByTimeAsync(300_000); // a phone call
  ear.setAppShown(true);
  await say(listener, recited(112, 3, 4), 1);
  expect(on.now).toBe(1);
  expect(listener.state.recited.map(({ ayah }) => ayah)).toEqual([1, 2, 3, 4]);
  expect(states.filter(({ prompt }) => prompt)).toEqual([]);

  // Nothing goes on that the user has paused or stopped.
  ear.pause();
  ear.setAppShown(false);
  ear.setAppShown(true);
  expect(listener.state.phase).toBe('paused');
  await ear.resume();
  ear.setAppShown(false);
  ear.pause(); // as for the adhan
  ear.setAppShown(true);
  expect(listener.state.phase).toBe('paused');
  await ear.resume();
  ear.setAppShown(false);
  await ear.stop();
  ear.setAppShown(true);
  expect(listener.state.phase).toBe('stopped');

  // A lesson's ayah may end while the app is left, and then it's the user's turn.
  const opened = on.ever;
  ear.setAppShown(false);
  expect(await ear.start(anywhere)).toBe('listening');
  expect(on.ever).toBe(opened);
  ear.setAppShown(true);
  await vi.advanceTimersByTimeAsync(0);
  expect([on.now, listener.state.phase]).toEqual([1, 'listening']);

  // It may also be left while the microphone opens.
  let closed = 0;
  const close = () => void closed++;
  const slow = makeEar({ open: () => new Promise((done) => setTimeout(() => done(close), 500)) });
  const started = slow.ear.start(anywhere);
  await vi.advanceTimersByTimeAsync(100);
  slow.ear.setAppShown(false);
  await vi.advanceTimersByTimeAsync(500);
  expect([await started, closed, slow.listener.state.phase]).toEqual(['listening', 1, 'paused']);
});

test('a denied or broken microphone ends in an error, and never shows as listening', async () => {
  const refused = makeEar({ ask: async () => false });
  expect(await refused.ear.start(anywhere)).toBe('denied');
  expect(refused.listener.state.phase).toBe('idle');

  let works = true;
  const { ear, listener } = makeEar({
    open: async () => {
      if (!works) throw new Error('in use');
      return () => {};
    },
  });
  await ear.start(anywhere);
  ear.pause();
  works = false;
  await ear.resume();
  expect(listener.state).toMatchObject({ phase: 'error', error: 'microphone' });
  expect(await ear.start(anywhere)).toBe('failed');
  works = true;
  expect(await ear.start(anywhere)).toBe('listening');
  expect(listener.state.error).toBeUndefined();
  await ear.stop();
});
