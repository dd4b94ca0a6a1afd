// @vitest-environment node
import 'fake-indexeddb/auto';
import { beforeEach, expect, test, vi } from 'vitest';
import { defaultSettings } from '@/core/document/document';
import { withAddedMasjid } from '@/core/masjid/saved';
import type { MasjidSubmission } from '@/core/masjid/submission';
import { masjidSubmissions } from '@/services/masjid-submissions';
import { files } from '@/src/platform/files';
import { settings } from '@/src/state/settings';
import { heldPhoto, holdPhoto } from './photo';
import { sendAdded } from './submissions';

type Asked = { to: string; body: MasjidSubmission };

/** What happens on the way: the service's own answer, another one, or none at all. */
let way: (answer: () => Promise<Response>, path: string) => Promise<Response>;
let asked: Asked[];

const stored = new Map<string, string>();
vi.stubGlobal('localStorage', {
  getItem: (key: string) => stored.get(key) ?? null,
  setItem: (key: string, value: string) => stored.set(key, value),
  removeItem: (key: string) => stored.delete(key),
});

beforeEach(() => {
  const service = masjidSubmissions();
  asked = [];
  way = (answer) => answer();
  vi.stubGlobal('fetch', async (address: string, { signal: _, ...options }: RequestInit = {}) => {
    const url = new URL(address);
    const sent = typeof options.body === 'string' ? JSON.parse(options.body) : null;
    if (options.method) asked.push({ to: `${options.method} ${url.pathname}`, body: sent });
    const answer = async () =>
      (await service(new Request(address, options), url)) ?? new Response(null, { status: 404 });
    return way(answer, url.pathname);
  });
});

/** A masjid that the user has just added, with or without a photo of its timetable. */
async function add(name: string, at: string, photo = false) {
  const place = { lat: 51.5, lng: -0.1 };
  const told = {
    address: '',
    shared: true,
    link: null,
    facilities: '',
    phone: '',
    relation: null,
    email: '',
  };
  settings.update((now) =>
    withAddedMasjid(now, { name, place, ...told, iqamah: {}, jumuah: [] }, new Date(at)),
  );
  if (!photo) return;
  await files.writeBytes('cache/masjids/timetable-photo', new Uint8Array([1, 2, 3]));
  holdPhoto(new Date(at).toISOString());
}

const [MONDAY, TUESDAY] = ['2026-03-02T09:00:00.000Z', '2026-03-03T09:00:00.000Z'];
const sent = () => settings.read().masjid.added?.submission ?? null;

test('a masjid whose answer was lost is not sent as a second one', async () => {
  await add('Corner musalla', MONDAY);
  way = async (answer) => {
    await answer();
    throw new TypeError('connection lost');
  };
  expect(await sendAdded()).toBe(false);
  expect(sent()).toBeNull();
  way = (answer) => answer();
  expect(await sendAdded()).toBe(true);
  const [first, second] = asked.map(({ body }) => body.id);
  expect(second).toBe(first);
  expect(sent()).toBe(first);
});

test('a masjid whose arrival could not be noted is not sent as a second one', async () => {
  await add('Corner musalla', MONDAY);
  const { setItem } = localStorage;
  way = (answer) => {
    localStorage.setItem = () => {
      throw new Error('full');
    };
    return answer();
  };
  await sendAdded();
  localStorage.setItem = setItem;
  way = (answer) => answer();
  expect(await sendAdded()).toBe(true);
  const [first, second] = asked.map(({ body }) => body.id);
  expect(second).toBe(first);
});

test('an id that another phone took is given up', async () => {
  await add('Corner musalla', MONDAY);
  way = async (answer, path) =>
    path.endsWith('submissions') ? Response.json({ error: 'exists' }, { status: 409 }) : answer();
  expect(await sendAdded()).toBe(false);
  way = (answer) => answer();
  expect(await sendAdded()).toBe(true);
  expect(new Set(asked.map(({ body }) => body.id)).size).toBe(2);
});

test('each masjid gets its own answer, and only its own photo is sent with it', async () => {
  await add('First', MONDAY, true);
  let goOn = () => {};
  const waiting = new Promise<void>((go) => {
    goOn = go;
  });
  way = async (answer, path) => {
    if (!path.endsWith('submissions') || asked.length > 1) return answer();
    await waiting;
    return Response.json({ error: 'closed' }, { status: 503 });
  };
  const first = sendAdded();
  await vi.waitFor(() => expect(asked).toHaveLength(1));
  await add('Second', TUESDAY);
  const second = sendAdded();
  expect(heldPhoto(TUESDAY)).toBeNull();
  goOn();
  expect(await Promise.all([first, second])).toEqual([false, true]);
  const { body } = asked[asked.length - 1];
  expect(body).toMatchObject({ name: 'Second', photo: false });
  expect(sent()).toBe(body.id);
});

test.each([
  [201, null],
  [409, null],
  [413, null],
  [429, 3],
  [500, 3],
])('a photo answered with %i is held as %s bytes', async (status, left) => {
  settings.update(defaultSettings);
  await add('Corner musalla', MONDAY, true);
  way = async (answer, path) => (path.endsWith('photo') ? new Response('{}', { status }) : answer());
  expect(await sendAdded()).toBe(true);
  expect(heldPhoto(MONDAY)).toBe(left);
});
