import { expect, test, vi } from 'vitest';
import { createI18n } from '@/core/text/i18n';
import { CORPUS_FILE, MODEL_FILE, ModelFiles, type ModelPorts, type ModelState, modelNote } from './model';

const digests: Record<string, string> = { [CORPUS_FILE]: require('../../data/built/corpus.json').sha256 };
const manifest = (...names: string[]) => ({
  id: 'listener',
  version: 1,
  files: names.map((name) => ({ name, bytes: 2_000_000, sha256: digests[name] ?? 'a'.repeat(64) })),
});

const OTHER_CORPUS = { name: CORPUS_FILE, bytes: 2_000_000, sha256: 'a'.repeat(64) };

type End = 'done' | 'offline' | 'refused' | 'full' | 'wrong';

function server(ends: End[], told: unknown = manifest(MODEL_FILE, CORPUS_FILE)) {
  const files = new Map<string, number>();
  const waits: number[] = [];
  const states: ModelState[] = [];
  const ports: ModelPorts = {
    fetchManifest: vi.fn(async () => told),
    size: (name) => files.get(name) ?? null,
    download: ({ name, bytes }, notify) => {
      notify(bytes / 2);
      const is = ends.shift() ?? 'done';
      if (is === 'done') files.set(name, bytes);
      return { end: new Promise((done) => setTimeout(done, 1, { is })), stop: () => {} };
    },
    remove: () => files.clear(),
    removeOld: () => {},
    wait: async (ms) => void waits.push(ms),
    notify: (state) => states.push(state),
  };
  return { model: new ModelFiles(ports), ports, waits, files, states, last: () => states.at(-1) };
}

test('the model is downloaded once, also over a bad connection, and can be removed', async () => {
  const { model, waits, last, ports, states } = server(['offline', 'done', 'refused', 'offline']);
  await model.check();
  expect(last()).toMatchObject({ phase: 'needed', missingBytes: 4_000_000 });
  await model.start();
  expect(waits).toEqual([2000, 5000, 10_000]);
  expect(last()).toMatchObject({ phase: 'present' });
  expect(states).toContainEqual(expect.objectContaining({ phase: 'downloading', received: 1_000_000 }));
  await model.check();
  expect(ports.fetchManifest).toHaveBeenCalledTimes(1);
  model.remove(); // and looks for it again while it is already coming
  const again = model.start();
  await model.check();
  expect(last()).toMatchObject({ phase: 'downloading' });
  await again;
  expect(last()).toMatchObject({ phase: 'present' });
});

test('a new model on the server is found after a damaged download', async () => {
  const { model, ports } = server(['wrong']);
  await model.start();
  await model.start();
  expect(ports.fetchManifest).toHaveBeenCalledTimes(2);
  expect(model.modelPresent()).toBe(true);
});

test.each<[End[], string, number]>([
  [['wrong'], 'a file came damaged. Try again starts it afresh.', 0],
  [['full'], 'the phone is out of space. What came is kept; Try again carries on from there.', 0],
  [['offline', 'offline', 'offline', 'offline'], 'the connection dropped. What came is kept', 3],
])('%j ends in a message with a button', async (ends, sentence, waited) => {
  const { model, waits, states } = server(ends);
  await model.start();
  expect(waits).toHaveLength(waited);
  const note = modelNote({ ...states[states.length - 1], waitingWifi: false }, createI18n());
  expect(note?.text).toContain(sentence);
  expect(note?.button).toBe('Try again');
  await model.start();
  expect(model.modelPresent()).toBe(true);
});

test.each([
  ['a name that leads out of the folder', manifest(MODEL_FILE, CORPUS_FILE, '../settings')],
  ['no files', manifest()],
  ['one of the two files', manifest(CORPUS_FILE)],
  ['other words of the Quran', { files: manifest(MODEL_FILE, 'x').files.with(1, OTHER_CORPUS) }],
  ['a page', { files: 3 }],
])('a list with %s is refused', async (_, told) => {
  const { model, last } = server([], told);
  await model.check();
  expect(last()).toMatchObject({ phase: 'offline', failure: 'other' });
});
