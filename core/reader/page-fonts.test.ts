import { createHash } from 'node:crypto';
import { beforeEach, expect, test } from 'vitest';
import { pageFontFamily, withFirstSet } from './page-font-files';
import { type PageFontPorts, PageFonts } from './page-fonts';

/** A file with one table, of five palettes that begin at the colours 0, 9, 18, 27 and 36. */
function font(bytes = 20_000) {
  const file = new Uint8Array(bytes);
  const view = new DataView(file.buffer);
  view.setUint16(4, 2);
  file.set([0x43, 0x50, 0x41, 0x4c], 28);
  view.setUint32(36, 100);
  view.setUint16(104, 5);
  for (let palette = 0; palette < 5; palette++) view.setUint16(112 + 2 * palette, 9 * palette);
  return file;
}

const damaged = (file: Uint8Array<ArrayBuffer>) => file.map((byte, at) => (at === 19_000 ? 1 : byte));

const first = (file: Uint8Array | null | undefined) => file && [file[113], file[115], file[121]];

test('a palette comes to the front of a copy', () => {
  const file = font(400);
  expect(first(withFirstSet(file, 1))).toEqual([9, 0, 36]);
  expect(first(withFirstSet(file, 4))).toEqual([36, 9, 0]);
  expect(withFirstSet(file, 0)).toEqual(font(400));
  expect(file).toEqual(font(400));
  for (const palette of [-1, 5]) expect(withFirstSet(file, palette)).toBeNull();
  for (const length of [0, 11, 30, 110, 120]) expect(withFirstSet(file.slice(0, length), 1)).toBeNull();
  expect(withFirstSet(new Uint8Array(400), 1)).toBeNull();
});

let served: (path: string) => Uint8Array<ArrayBuffer> | null;
let room: number | null;
let asked: string[];
let stored: Map<string, Uint8Array<ArrayBuffer>>;
let drawn: Map<string, string>;
let events: string[];
let fonts: PageFonts;

const digest = (bytes: Uint8Array) => createHash('sha256').update(bytes).digest('hex');

const ports = (): PageFontPorts => ({
  digestOf: async () => digest(font()),
  sha256: async (bytes) => digest(bytes),
  get: async (path) => {
    asked.push(path);
    return served(path);
  },
  files: {
    size: (path) => stored.get(path)?.length ?? null,
    list: (folder) =>
      [...stored]
        .filter(([path]) => path.startsWith(`${folder}/`))
        .map(([path, { length }]) => ({ name: path.slice(folder.length + 1), bytes: length })),
    readBytes: async (path) => stored.get(path) ?? null,
    writeBytes: async (path, bytes) => void stored.set(path, bytes),
    move: (from, to) => {
      stored.set(to, stored.get(from) as Uint8Array<ArrayBuffer>);
      stored.delete(from);
    },
    remove: (path) => {
      for (const each of [...stored.keys()])
        if (each === path || each.startsWith(`${path}/`)) stored.delete(each);
    },
    room: async () => room,
  },
  register: async (family, file) => void drawn.set(family, file),
  isRegistered: (family) => drawn.has(family),
  unregister: (family) => void drawn.delete(family),
  log: (event, detail) => void events.push([event, ...Object.values(detail).slice(0, 1)].join(' ')),
});

beforeEach(() => {
  served = () => font();
  room = null;
  [asked, events] = [[], []];
  [stored, drawn] = [new Map(), new Map()];
  fonts = new PageFonts(ports());
});

const settled = async () => {
  while (fonts.allPagesState().status === 'running') await new Promise((later) => setTimeout(later));
};

test('a page is fetched once for both inks, and drawn in each of them', async () => {
  const states: unknown[] = [];
  fonts.subscribe(() => states.push(fonts.state(77, 'tajweed')));
  expect(fonts.allPagesState().have).toBe(0);
  const both = await Promise.all([
    fonts.ensurePageFont(77, 'tajweed'),
    fonts.ensurePageFont(77, 'plain'),
    fonts.ensurePageFont(77, 'plain'),
  ]);
  expect(both).toEqual([true, true, true]);
  expect(asked).toEqual(['/fonts/qcf4/1/p77.ttf']);
  expect([states[0], states.at(-1)]).toEqual(['loading', 'ready']);
  expect(fonts.allPagesState().have).toBe(1);
  const inks = (['tajweed', 'plain'] as const).map((ink) => drawn.get(pageFontFamily(77, ink)) ?? '');
  expect(inks.map((file) => first(stored.get(file))?.[0])).toEqual([9, 27]);

  // The next start finds it on the phone.
  drawn.clear();
  fonts = new PageFonts(ports());
  expect([await fonts.ensurePageFont(77, 'plain'), asked.length, fonts.allPagesState().have]).toEqual([
    true,
    1,
    1,
  ]);
});

test('pages that were left long ago free their fonts, and load them from the phone again', async () => {
  for (let page = 1; page <= 100; page++) await fonts.ensurePageFont(page, 'plain');
  expect(drawn.size).toBeLessThan(30);
  expect([fonts.state(1, 'plain'), fonts.state(100, 'plain')]).toEqual([null, 'ready']);
  expect(await fonts.ensurePageFont(1, 'plain')).toBe(true);
  expect([drawn.has(pageFontFamily(1, 'plain')), asked.length]).toEqual([true, 100]);
});

test.each([
  ['no answer', () => null],
  ['an error page', () => new Uint8Array(30_000)],
  ['the font of another page', () => damaged(font())],
])('%s never becomes a page’s font, and the next view tries again', async (_, answer) => {
  served = answer;
  expect(await fonts.ensurePageFont(3, 'plain')).toBe(false);
  expect([fonts.state(3, 'plain'), stored.size, events]).toEqual(['failed', 0, ['page-font-failed 3']]);
  served = () => font();
  expect(await fonts.ensurePageFont(3, 'plain')).toBe(true);
});

test('a wrong stored font is replaced by the right one, in every ink', async () => {
  for (const ink of ['tajweed', 'plain'] as const) await fonts.ensurePageFont(3, ink);
  const right = new Map(stored);
  for (const [path, file] of stored) stored.set(path, damaged(file));
  drawn.clear();
  fonts = new PageFonts(ports());
  for (const ink of ['tajweed', 'plain'] as const) expect(await fonts.ensurePageFont(3, ink)).toBe(true);
  expect([stored, asked.length]).toEqual([right, 2]);
});

test('all pages are downloaded, a failed one again at the end', async () => {
  await fonts.ensurePageFont(1, 'plain');
  let failures = 2;
  served = (path) => (path.endsWith('/p5.ttf') && failures-- > 0 ? null : font());
  fonts.fetchAllPages();
  fonts.fetchAllPages();
  expect(fonts.allPagesState()).toEqual({ have: 1, total: 604, status: 'running' });
  await settled();
  expect(fonts.allPagesState()).toEqual({ have: 604, total: 604, status: 'idle' });
  expect(asked).toHaveLength(606);
  expect(events.at(-1)).toBe('page-fonts-all idle');

  fonts.removeAllPages();
  expect([fonts.allPagesState().have, stored.size, fonts.state(1, 'plain')]).toEqual([0, 0, 'ready']);
});

test('the download of all ends when the server fails three times in a row, the phone is full, or it is stopped', async () => {
  served = () => null;
  fonts.fetchAllPages();
  await settled();
  expect(fonts.allPagesState()).toMatchObject({ have: 0, status: 'failed' });
  fonts.stopAllPages();
  expect(fonts.allPagesState().status).toBe('failed');

  served = () => font();
  room = 2_000_000;
  fonts.fetchAllPages();
  await settled();
  expect(fonts.allPagesState()).toMatchObject({ have: 0, status: 'full' });

  room = null;
  fonts.fetchAllPages();
  fonts.stopAllPages();
  expect(fonts.allPagesState().status).toBe('idle');
  await new Promise((later) => setTimeout(later, 20));
  expect(stored.size).toBeLessThanOrEqual(3);

  served = () => null;
  fonts.fetchAllPages();
  await settled();
  served = () => font();
  await fonts.ensurePageFont(604, 'plain');
  fonts.resumeAllPages();
  expect(fonts.allPagesState().status).toBe('running');
});
