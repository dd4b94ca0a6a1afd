import { createHash } from 'node:crypto';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { SURAHS } from '@/core/quran/surahs';
import { memoryStorage } from '@/core/stored/in-memory';
import { CatalogData } from './data';
import { quranLayers, reciters, resetContentList, setContentCatalog } from './list';
import { catalogTables, parseLayerText, parsePackCues, parsePackWords } from './tables';

const text = (ayah: string) => JSON.stringify({ surahs: SURAHS.map(({ ayahs }) => Array(ayahs).fill(ayah)) });

const refOf = (path: string, content: string) => ({
  path,
  bytes: Buffer.byteLength(content),
  sha256: createHash('sha256').update(content).digest('hex'),
});

let served: Record<string, string>;
let folder: Map<string, string>;
let asked: string[];
let data: CatalogData;
let stored: Map<string, string>;

beforeEach(() => {
  served = {};
  folder = new Map();
  asked = [];
  stored = new Map();
  data = started();
});
afterEach(resetContentList);

/** The app as it is started on this phone. */
const started = () =>
  new CatalogData(
    {
      bring: async (url, name, ref) => {
        asked.push(url);
        const content = served[ref.path];
        if (content === undefined) return 'unreachable';
        if (refOf(ref.path, content).sha256 !== ref.sha256) return 'wrong';
        folder.set(name, content);
        return 'done';
      },
      read: async (name) => folder.get(name) ?? null,
      remove: (name) => void folder.delete(name),
      list: () => [...folder.keys()],
      versions: memoryStorage(stored)('velmo.catalog.versions'),
      log: () => {},
    },
    'https://packs',
  );

function publish(content: string) {
  const [en] = quranLayers().filter(({ id }) => id === 'en');
  const fr = { ...en, id: 'fr', data: { text: refOf('layers/fr.json', content) } };
  setContentCatalog({ packs: [], layers: [fr] }, { platform: 'phone', app: 1, needs: [] });
  data.forgetRefused();
  data.sweep();
  return fr.data.text;
}

test('the text of an added translation is fetched once and kept', async () => {
  const tables = catalogTables(data);
  const first = publish(text('Au nom'));
  expect(await tables.text('fr')).toBeNull(); // no network: not refused
  served = { 'layers/fr.json': text('Au nom') };
  const [one, two] = await Promise.all([tables.text('fr'), tables.text('fr')]);
  expect([one?.id, one?.surahs[1].length, two?.surahs[0][0]]).toEqual(['fr', 286, 'Au nom']);
  await catalogTables(data).text('fr');
  expect(asked).toEqual(Array(2).fill(`https://packs/layers/fr.json?h=${first.sha256.slice(0, 12)}`));
  expect(await tables.text('de')).toBeNull();
});

test('a text on the phone is read until its new version is there, also after a restart', async () => {
  served = { 'layers/fr.json': text('Au nom') };
  await data.get(publish(text('Au nom')));
  folder.set('notes.txt', 'mine');
  const firstWords = async () => (await catalogTables(data).text('fr'))?.surahs[0][0];

  served = {};
  publish(text('Par le nom'));
  data = started();
  data.sweep();
  expect([await firstWords(), folder.size]).toEqual(['Au nom', 2]);

  const broken = text('Par le nom').replace('"Par le nom",', '');
  served = { 'layers/fr.json': broken };
  const refused = publish(broken);
  await vi.waitFor(() => expect(data.isRefused(refused)).toBe(true));
  expect([await firstWords(), folder.size]).toEqual(['Au nom', 2]);

  served = { 'layers/fr.json': text('Par le nom') };
  publish(text('Par le nom'));
  await vi.waitFor(async () => expect(await firstWords()).toBe('Par le nom'));
  expect(folder.size).toBe(2);

  setContentCatalog({ packs: [], layers: [] }, { platform: 'phone', app: 1, needs: [] }); // withdrawn
  data.sweep();
  expect([await firstWords(), ...folder.keys()]).toEqual([undefined, 'notes.txt']);
});

test('a file that is not what the catalog promised, or no text at all, is refused until the next catalog', async () => {
  const { text: load } = catalogTables(data);
  const altered = publish(text('Au nom'));
  served = { 'layers/fr.json': text('Au non') };
  expect([await load('fr'), await load('fr')]).toEqual([null, null]);
  expect([asked.length, data.isRefused(altered), folder.size]).toEqual([1, true, 0]);

  served = { 'layers/fr.json': '{"surahs":[]}' };
  publish('{"surahs":[]}');
  expect([await load('fr'), await load('fr')]).toEqual([null, null]);
  expect([asked.length, folder.size]).toEqual([2, 0]);
  publish(text('Au nom'));
  expect(data.isRefused(altered)).toBe(false);
});

test('tables with a gap are no tables', () => {
  const { id } = reciters()[0];
  const of = (surahs: object) => JSON.stringify({ surahs });
  const cues = Array(7).fill([0, 580]);
  const words = [
    null,
    [],
    [[0, 1]],
    [
      [0, 1],
      [5.5, 3],
    ],
    null,
    null,
    null,
  ];
  expect(parsePackCues(of({ 1: cues }), id)).toEqual({ id, surahs: { 1: cues } });
  expect(parsePackWords(of({ 1: words }), id)).toEqual({ id, surahs: { 1: words } });

  for (const broken of [
    {},
    { 1: cues.slice(1) },
    { '01': cues },
    { 115: cues },
    { 1: [...cues.slice(1), [9, 8]] },
  ])
    expect(parsePackCues(of(broken), id)).toBeNull();
  for (const mark of [[0, 0], [0, 1.5], [-1, 1], [0]])
    expect(parsePackWords(of({ 1: [[mark], ...words.slice(1)] }), id)).toBeNull();
  const whole = text('a');
  for (const broken of ['<html>', '[]', whole.replace('"a",', ''), whole.replace('"a"', '""')])
    expect(parseLayerText(broken, 'fr')).toBeNull();
  expect(parseLayerText(whole.replace('"a"', `"${'a'.repeat(20_001)}"`), 'fr')).toBeNull();
});
