import { expect, test } from 'vitest';
import { QURAN_PACKS } from './built-in-voices';
import { FREE_MARGIN_BYTES, PackDownloads, type PackProgress } from './pack-downloads';

const [PACK] = QURAN_PACKS;
const SIZE = 1000;
const files = (names: string[]) => names.map((name) => ({ name, bytes: SIZE, sha256: 'a'.repeat(64) }));
const ALL = files([
  'audhubillah.mp3',
  'bismillah.mp3',
  ...Array.from({ length: 114 }, (_, at) => `${at + 1}.mp3`),
]);

type End = 'done' | 'stopped' | 'offline' | 'full' | 'refused' | 'wrong';

function start({ manifest = { files: ALL } as unknown, room = null as number | null } = {}) {
  const here = new Set<string>();
  const asked: string[] = [];
  const told: PackProgress[] = [];
  let end: (is: End) => void = () => {};
  const downloads = new PackDownloads({
    ask: async () => {
      if (!manifest) throw new Error('no answer');
      return manifest;
    },
    log: () => {},
    has: (_, name) => here.has(name),
    get: (_, { name }, notify) => {
      asked.push(name);
      notify(SIZE / 2);
      const ended = new Promise<{ is: End }>((resolve) => {
        end = (is) => {
          if (is === 'done') here.add(name);
          resolve({ is });
        };
      });
      return { end: ended, stop: () => end('stopped') };
    },
    remove: () => here.clear(),
    forget: (_, name) => here.delete(name),
    room: async () => room,
    notify: (progress) => told.push(progress),
  });
  const settled = () => new Promise((resolve) => setTimeout(resolve));
  /** Ends the current download with this result. */
  const ends = async (is: End) => {
    await settled();
    end(is);
    await settled();
  };
  return { downloads, here, asked, told, ends, settled, progress: () => downloads.progress(PACK.id) };
}

test('whoever presses play comes first, and the whole voice goes on after', async () => {
  const { downloads, asked, ends, settled, progress } = start();
  downloads.start(PACK);
  await ends('done');
  await ends('done');
  expect(progress()).toMatchObject({ status: 'running', done: 2, total: 116, bytesDone: 2000, whole: true });
  expect(progress().current).toEqual({ name: '1.mp3', received: 0, bytes: SIZE });
  downloads.add(PACK, [36]);
  await settled();
  expect(asked.at(-1)).toBe('36.mp3');
  expect(downloads.queued(PACK, 36)).toBe(true);
  await ends('done');
  expect(asked.at(-1)).toBe('1.mp3');
  expect(downloads.wholeVoices()).toEqual([PACK.id]);
  downloads.add(PACK, [50]);
  downloads.cancel(PACK.id); // but not what is about to be played
  expect(downloads.wholeVoices()).toEqual([]);
  expect(progress()).toMatchObject({ status: 'running', whole: false });
  await ends('done');
  expect(asked.at(-1)).toBe('50.mp3');
  await settled();
  expect(progress()).toMatchObject({ status: 'idle', current: null });
  expect(downloads.queued(PACK, 2)).toBe(false);

  downloads.start(PACK); // resumes
  await settled();
  expect(progress()).toMatchObject({ done: 4, total: 116, bytesDone: 4000, bytesTotal: 116 * SIZE });
});

test('a whole voice that the server lacks a surah of comes without it, and is told to be incomplete', async () => {
  const manifest = { files: ALL.filter(({ name }) => name === '1.mp3' || name === '3.mp3') };
  const { downloads, here, ends, settled, progress } = start({ manifest });
  downloads.start(PACK);
  await ends('done');
  await ends('done');
  expect([...here]).toEqual(['1.mp3', '3.mp3']);
  expect(progress()).toMatchObject({ status: 'error', failed: '114.mp3' });
  manifest.files = ALL;
  downloads.start(PACK);
  await settled();
  expect(progress()).toMatchObject({ status: 'running' });
});

test('what is fetched ahead comes at once when somebody waits for it', async () => {
  const { downloads, told, ends, asked } = start();
  downloads.add(PACK, [113], true);
  await ends('done');
  downloads.add(PACK, [113]);
  expect(told.at(-1)).toMatchObject({ whole: false, status: 'running' });
  await ends('done');
  await ends('done');
  expect(asked).toEqual(['audhubillah.mp3', 'bismillah.mp3', '113.mp3']);
  expect(told.at(-1)?.status).toBe('idle');
});

test('a broken connection stops a download only when nothing more has come since the last one', async () => {
  const { downloads, asked, ends, progress } = start();
  downloads.add(PACK, [1]);
  await ends('offline');
  expect(progress().status).toBe('running');
  await ends('offline');
  expect(progress().status).toBe('offline');
  expect(asked).toEqual(['audhubillah.mp3', 'audhubillah.mp3']);
});

test.each<[string, Parameters<typeof start>[0], End[], PackProgress['status']]>([
  ['a silent server', { manifest: null }, [], 'offline'],
  ['a page instead of a list', { manifest: { files: '<html>' } }, [], 'error'],
  ['a list without files', { manifest: { files: [] } }, [], 'error'],
  ['a file as large as the phone', { manifest: { files: [{ ...ALL[2], bytes: 1e12 }] } }, [], 'error'],
  [
    'a list without the file',
    { manifest: { files: files(['../1.mp3', 'audhubillah.mp3', 'x']) } },
    ['done'],
    'error',
  ],
  ['no room', { room: FREE_MARGIN_BYTES }, [], 'full'],
  ['a phone that fills up', {}, ['full'], 'full'],
  ['another file in its place', {}, ['wrong'], 'error'],
])('%s stops the download with its reason', async (_, given, all, status) => {
  const { downloads, ends, settled, progress } = start(given);
  downloads.add(PACK, [1]);
  for (const end of all) await ends(end);
  await settled();
  expect(progress()).toMatchObject({ status, current: null });
  expect(downloads.queued(PACK, 1)).toBe(false);
});
