import { readFileSync } from 'node:fs';
import { beforeEach, describe, expect, test } from 'vitest';
import { logEntries } from '@/core/document/log';
import { FARD } from '@/core/prayer/terms';
import { memoryStorage } from '@/core/stored/in-memory';
import { falakOnFrame } from './camera';
import { clipCache, clipOrder, clipPath } from './clips';
import { regionList } from './region-list';
import {
  FALAK_BUILTIN_REGIONS,
  FALAK_REGIONS_URL,
  falakRegionCity,
  falakRegionCovers,
  falakRegionFor,
  parseFalakRegions,
} from './regions';
import { FALAK } from './render';

const served = JSON.parse(readFileSync('services/packs/falak/v1/regions.json', 'utf8'));
const SET = 'm1/phone';
const region = (more = {}) => ({
  id: 'a',
  lat: 0,
  lng: 0,
  radius: 5,
  sets: { [SET]: { dive: 'x' } },
  ...more,
});

describe('the list of regions', () => {
  test('as it is served is read whole, and marks the place where the pictures have it', () => {
    const [chicago] = parseFalakRegions(served)?.regions ?? [];
    for (const prayer of FARD) {
      const camera = chicago.sets[SET].holds[prayer]?.camera ?? FALAK.camera;
      const point = falakRegionCity(chicago, SET, prayer, chicago.lat, chicago.lng);
      const { x, y } = falakOnFrame(camera, FALAK.frame, point ?? { x: 0, y: 0, near: false });
      expect(point?.near).toBe(true);
      expect([x, y]).toEqual(FALAK.diveCity[prayer].map((at) => expect.closeTo(at, 0)));
    }
  });

  test('loses what can not be used, and nothing else', () => {
    const { holds } = served.regions[0].sets[SET];
    const bad = { ...holds.asr, camera: { ...holds.asr.camera, p: [1, 2] } };
    const read = parseFalakRegions({
      version: 'x',
      regions: [
        region({ radius: 0 }),
        region({ id: 'A b' }),
        region({ sets: { [SET]: { dive: '../secrets' } } }),
        region({ sets: { [SET]: { dive: 'x/y', holds: { ...holds, asr: bad, noon: 1 } }, other: 5 } }),
        region({ id: 'b', name: 3, extra: 1 }),
        null,
      ],
    });
    expect(read).toMatchObject({ version: 1, regions: [{ id: 'a' }, { id: 'b', name: 'b' }] });
    const [a, b] = read?.regions ?? [];
    expect(Object.keys(a.sets)).toEqual([SET]);
    expect(FARD.filter((prayer) => a.sets[SET].holds[prayer])).toEqual(['fajr', 'dhuhr', 'maghrib', 'isha']);
    expect(b.sets[SET]).toEqual({ dive: 'x', holds: {} });
    for (const nothing of [null, [], { regions: 5 }, { regions: [region({ sets: {} })] }])
      expect(parseFalakRegions(nothing)).toBeNull();
  });

  test('knows the region of a place, also over the date line', () => {
    const at = (lat: number, lng: number) => falakRegionFor(FALAK_BUILTIN_REGIONS, SET, lat, lng)?.id;
    expect([at(41.85, -87.65), at(48, -88), at(41.63, -82.2)]).toEqual([
      'zadovizuvi',
      undefined,
      'zadovizuvi',
    ]);
    expect(falakRegionCovers({ lat: 0, lng: 179, radius: 3 }, 0, -178)).toBe(true);
    const list = parseFalakRegions({
      regions: [
        region({ id: 'far', lng: 4 }),
        region({ id: 'other', lng: 1, sets: { tv: { dive: 'x' } } }),
        region({ id: 'near', lng: 2 }),
        region({ id: 'twin', lng: 2 }),
      ],
    });
    expect(list && falakRegionFor(list, SET, 0, 1)?.id).toBe('near');
  });
});

const lastLogged = () => logEntries().at(-1);

describe('keeping the list', () => {
  const HOUR = 3_600_000;
  let time = 1000 * HOUR;
  let asked: string[] = [];
  const keeper = (texts = new Map<string, string>(), load = async (): Promise<unknown> => served) =>
    regionList({
      kept: memoryStorage(texts)('velmo.falak.regions'),
      now: () => time,
      load: (url) => {
        asked.push(url);
        return load();
      },
    });
  beforeEach(() => {
    time = 1000 * HOUR;
    asked = [];
  });

  test('it is fetched once in half a day, told to all, and there again at the next start', async () => {
    const texts = new Map();
    const list = keeper(texts);
    expect(list.read()).toBe(FALAK_BUILTIN_REGIONS);
    let told = 0;
    list.subscribe(() => (told += 1));
    await Promise.all([list.refresh(), list.refresh()]);
    expect(asked).toEqual([`${FALAK_REGIONS_URL}?t=1000`]);
    expect(told).toBe(1);
    expect(lastLogged()).toMatchObject({ event: 'falak-regions', detail: '{"regions":"zadovizuvi"}' });

    time += 11 * HOUR;
    const later = keeper(texts);
    expect(later.read()).toEqual(list.read());
    await later.refresh();
    expect(asked).toHaveLength(1);
    time += HOUR;
    await later.refresh();
    expect(asked).toHaveLength(2);
  });

  test('a failure leaves the last list in use, and the next look tries again', async () => {
    const texts = new Map([['velmo.falak.regions', '{"at": 1, "list": {"regions": []}}']]);
    const list = keeper(texts, async () => ({ regions: [] }));
    expect(list.read()).toBe(FALAK_BUILTIN_REGIONS);
    await list.refresh();
    expect(lastLogged()).toMatchObject({ event: 'falak-regions-failed', detail: 'Error: unreadable list' });
    await list.refresh();
    expect(asked).toHaveLength(2);
    expect(list.read()).toBe(FALAK_BUILTIN_REGIONS);
  });
});

describe('the clips', () => {
  const url = (name: string) => `https://velmo.example/falak/v1/m1/phone/dive/${name}.mp4`;
  const path = (name: string) => `cache/falak-clips/falak_v1_m1_phone_dive_${name}.mp4`;

  /** A phone whose downloads end when the test says so. */
  function phone(sizes: Record<string, number> = {}) {
    const kept = new Map(Object.entries(sizes));
    const running: { url: string; end: (bytes: number) => void; fail: () => void }[] = [];
    const cache = clipCache({
      files: {
        size: (file) => kept.get(file) ?? null,
        address: (file) => `file:///${file}`,
        move: (from, to) => {
          kept.set(to, kept.get(from) ?? 0);
          kept.delete(from);
        },
        remove: (file) => void kept.delete(file),
      },
      download: (from, to) =>
        new Promise((done, fail) =>
          running.push({
            url: from,
            end: (bytes) => done(void kept.set(to, bytes)),
            fail: () => fail(new Error('404')),
          }),
        ),
    });
    return { ...cache, kept, running };
  }

  test('each address has a file of its own', () => {
    expect(clipPath(url('fajr'))).toBe(path('fajr'));
    expect(clipPath('https://x/a-b/fajr.mp4')).not.toBe(clipPath('https://x/a/b/fajr.mp4'));
  });

  test('of the next prayer are fetched first, then those of the current one', () => {
    const start = new Date();
    const next = { prayer: 'asr' as const, start };
    expect(clipOrder({ next, current: { prayer: 'dhuhr', start, displayEnd: start } })).toEqual([
      ...['asr', 'dhuhr', 'fajr', 'maghrib', 'isha'],
    ]);
    expect(clipOrder({ next, current: null })).toEqual(['asr', 'fajr', 'dhuhr', 'maghrib', 'isha']);
  });

  test('come one after another, and the one that a dive waits for comes next', async () => {
    const { falakClipFetch, falakClipWait, falakClipHere, running } = phone({ [path('isha')]: 5 });
    expect(falakClipHere(url('isha'))).toBe(`file:///${path('isha')}`);
    falakClipFetch([url('fajr'), url('dhuhr'), url('isha'), url('asr')]);
    const asr = falakClipWait(url('asr'), 5000);
    const fajr = falakClipWait(url('fajr'), 5000);
    expect(running.map((each) => each.url)).toEqual([url('fajr')]);
    running[0].end(9);
    expect(await fajr).toBe(`file:///${path('fajr')}`);
    expect(running[1].url).toBe(url('asr'));
    running[1].end(9);
    expect(await asr).toBe(`file:///${path('asr')}`);
    expect(running[2].url).toBe(url('dhuhr'));
  });

  test('one that comes too late serves the next dive; one that fails leaves nothing and is tried again', async () => {
    const { falakClipWait, running, kept } = phone();
    expect(await falakClipWait(url('fajr'), 1)).toBeNull();
    running[0].end(9);
    await Promise.resolve();
    await new Promise((next) => setTimeout(next));
    expect(await falakClipWait(url('fajr'), 1)).toBe(`file:///${path('fajr')}`);

    const failing = falakClipWait(url('asr'), 5000);
    running[1].fail();
    expect(await failing).toBeNull();
    const empty = falakClipWait(url('asr'), 5000);
    running[2].end(0);
    expect(await empty).toBeNull();
    expect(lastLogged()).toMatchObject({
      event: 'falak-clip-failed',
      detail: expect.stringContaining('empty'),
    });
    expect([...kept.keys()]).toEqual([path('fajr')]);
  });
});
