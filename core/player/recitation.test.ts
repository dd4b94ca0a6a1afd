import { expect, test } from 'vitest';
import { translationVoice } from '@/core/content/list';
import { PackDownloads } from '@/core/content/pack-downloads';
import { packFiles } from '@/core/content/packs';
import type { QuranPack } from '@/core/content/terms';
import { defaultSettings, type Settings } from '@/core/document/document';
import { SURAHS } from '@/core/quran/surahs';
import { fakeAudio, fakeTimings } from './fake-audio';
import { Recitation, type RecitationState } from './recitation';

const COUNTS = Object.fromEntries(SURAHS.map(({ number, ayahs }) => [number, ayahs]));
const SIZE = 1000;
const ALL_FILES = SURAHS.map(({ number }) => ({
  name: `${number}.mp3`,
  bytes: SIZE,
  sha256: 'a'.repeat(64),
}));

type Setting = {
  /** "pack/surah" of what is on the phone. */
  here?: string[];
  /** The same for files that can't be played until they are downloaded again. */
  damaged?: string[];
  /** Packs whose timings have to be loaded first. */
  closed?: string[];
  /** What the server answers; null when it doesn't. */
  manifest?: unknown;
  served?: number | null;
  offline?: boolean;
  /** Free bytes on the phone; null if unknown. */
  room?: number | null;
  quran?: Partial<Settings['quran']>;
};

function start({ here = [], damaged = [], closed = [], room = null, quran, ...network }: Setting = {}) {
  const net = { manifest: null as unknown, served: SIZE as number | null, offline: false, ...network };
  const surahOf = (address: string) => Number(/(\d+)\.mp3$/.exec(address)?.[1]);
  const broken = new Set(damaged.map((name) => `${name}.mp3`));
  const stage = fakeAudio((address) => (broken.has(address) ? undefined : COUNTS[surahOf(address)] * 1000));
  let settings = defaultSettings();
  settings = { ...settings, quran: { ...settings.quran, ...quran } };
  const stored = new Set(here.map((name) => `${name}.mp3`));
  const saved: string[] = [];
  const told: RecitationState[] = [];
  /** The reciter's first, then the translation's. */
  const players: ReturnType<typeof stage.media>[] = [];
  let land: (is: 'done' | 'offline' | 'wrong') => void = () => {};
  const asked: string[] = [];

  const downloads = new PackDownloads({
    ask: async () => net.manifest ?? Promise.reject(new Error('no answer')),
    has: (pack, name) => stored.has(`${pack}/${name}`),
    get: (pack, { name }) => {
      asked.push(name);
      const end = new Promise<{ is: 'done' | 'offline' | 'wrong' | 'stopped' }>((resolve) => {
        land = (is) => {
          if (is === 'done') {
            stored.add(`${pack}/${name}`);
            broken.delete(`${pack}/${name}`);
          }
          resolve({ is });
        };
      });
      return { end, stop: () => {} };
    },
    remove: () => {},
    forget: (pack, name) => stored.delete(`${pack}/${name}`),
    room: async () => room,
    notify: () => recitation?.downloadMoved(),
    log: () => {},
  });
  const store = {
    has: (pack: string, name: string) => stored.has(`${pack}/${name}`),
    url: (pack: string, name: string) => `${pack}/${name}`,
  };
  const change = (next: Partial<Settings['quran']>) => {
    settings = { ...settings, quran: { ...settings.quran, ...next } };
    recitation.settingsMoved();
  };
  const recitation: Recitation = new Recitation({
    settings: {
      read: () => settings,
      update: (make) => {
        const next = make(settings);
        if (next !== settings) saved.push(`${next.quran.heard?.surah}:${next.quran.heard?.ayah}`);
        settings = next;
        recitation.settingsMoved();
        return true;
      },
    },
    media: () => {
      const media = stage.media('');
      players.push(media);
      return media;
    },
    timers: stage.timers,
    timings: {
      read: (id) => (closed.includes(id) ? null : fakeTimings(id, COUNTS)),
      open: async (id) => closed.splice(closed.indexOf(id), 1).length > 0,
    },
    files: (pack: QuranPack) => packFiles({ ...pack, location: 'download', preludes: undefined }, store),
    downloads,
    network: {
      server: 'https://packs',
      sizeAt: () => new Promise((tell) => setTimeout(() => tell(net.served))), // a server takes longer than the phone
      offline: async () => net.offline,
    },
    now: stage.now,
    prepareSound: () => {},
    notify: (state) => told.push(state),
  });
  /** Lets the server answer a few times, however busy the machine is: equal timers run in their order. */
  const settled = async () => {
    for (let turn = 0; turn < 5; turn += 1) await new Promise((next) => setTimeout(next));
  };
  const lands = async (is: 'done' | 'offline' | 'wrong') => {
    await settled();
    land(is);
    await settled();
  };
  const heard = () => stage.heard.splice(0);
  return {
    ...stage,
    net,
    recitation,
    downloads,
    change,
    saved,
    told,
    players,
    asked,
    settled,
    lands,
    heard,
    settings: () => settings,
  };
}

test('a surah on the phone plays at once; its place is saved at each ayah, but not if it is played apart', async () => {
  const { recitation, advance, heard, saved } = start({ here: ['rovask/112', 'rovask/113'] });
  recitation.play(112, 3);
  expect(heard()).toEqual(['rovask/112.mp3@2000']);
  advance(2500);
  expect(saved).toEqual(['112:3', '112:4', '113:1']);
  recitation.play(112, 1, { apart: true });
  advance(2500);
  expect(saved).toHaveLength(3);
  recitation.resumeHeard();
  expect(recitation.state.player).toMatchObject({ surah: 113, ayah: 1 });
});

test('with a repeat in the settings, a surah played apart still leaves the saved place alone, and never shows as idle', () => {
  const { player } = defaultSettings().quran;
  const { recitation, advance, saved, told } = start({
    here: ['rovask/112'],
    quran: { player: { ...player, repeat: 'surah' } },
  });
  recitation.play(112, 1, { apart: true });
  advance(2500);
  expect(saved).toEqual([]);
  expect(told.map((state) => state.player.status)).not.toContain('idle');
});

test('a surah that isn’t on the phone streams while it downloads, and goes on from the file', async () => {
  const { recitation, heard, settled, told, asked, lands, advance } = start({
    manifest: { files: ALL_FILES },
  });
  recitation.play(36, 11);
  recitation.stepAyah(1); // before anything plays
  expect(recitation.state.waiting).toMatchObject({ surah: 36, ayah: 12, why: 'coming' });
  await settled();
  expect(heard()).toEqual(['https://packs/recitations/rovask/36.mp3@11000']);
  expect(recitation.state.waiting).toBeNull();
  expect(recitation.isStreaming(36)).toBe(true);
  expect(asked).toEqual(['36.mp3']);
  advance(100);
  await lands('done');
  expect(recitation.isStreaming(36)).toBe(false);
  expect(heard()).toEqual([]); // the sound isn't interrupted
  expect(told.some(({ player }) => player.status === 'unavailable')).toBe(false);
});

test('a full phone streams what it can’t download, and the surah after it, which goes on after a failure', async () => {
  const { recitation, players, advance, settled, heard } = start({ manifest: { files: ALL_FILES }, room: 0 });
  recitation.play(112);
  await settled();
  advance(4010);
  await settled();
  expect(heard()).toEqual([112, 113].map((surah) => `https://packs/recitations/rovask/${surah}.mp3@0`));
  advance(2500);
  players[0].fail();
  await settled();
  recitation.retryNext();
  await settled();
  expect(heard()).toEqual(['https://packs/recitations/rovask/113.mp3@2000']);
});

test.each<[string, Setting, ('done' | 'offline' | 'wrong')[], string | null]>([
  ['without a network', { offline: true }, [], 'offline'],
  ['while the server says nothing', {}, [], 'offline'],
  ['from a server with a page instead of its list', { manifest: '<html>' }, [], 'failed'],
  ['from a server that lies about a size', { manifest: { files: ALL_FILES }, served: 7 }, [], 'coming'],
  ['on a network that breaks off', { manifest: { files: ALL_FILES }, served: 7 }, ['offline'], 'offline'],
  ['from a server with another file there', { manifest: { files: ALL_FILES } }, ['wrong'], 'failed'],
])('%s nothing wrong is heard, and there is a reason', async (_, given, ends, why) => {
  const { recitation, lands, settled } = start(given);
  recitation.play(18, 10);
  await settled();
  for (const end of ends) await lands(end);
  await settled();
  expect(recitation.state.waiting?.why).toBe(why);
  expect(recitation.state.player.status).toBe('idle');
});

test.each([
  [180_000, 'coming', ['rovask/18.mp3@9000']],
  [180_001, 'failed', []],
])('a network that is back after %i ms: %s, %j', async (ms, why, sounds) => {
  const { recitation, advance, heard, lands, settled } = start({ manifest: { files: ALL_FILES }, served: 7 });
  recitation.play(18, 10);
  await lands('offline');
  await settled();
  advance(ms);
  recitation.networkBack();
  expect(recitation.state.waiting?.why).toBe(why);
  await lands('done');
  expect(heard()).toEqual(sounds);
});

test('of two requests the second wins, and a pause cancels both', async () => {
  const { recitation, heard, settled } = start({ manifest: { files: ALL_FILES }, here: ['rovask/1'] });
  recitation.play(36);
  recitation.play(18);
  await settled();
  expect(heard()).toEqual(['https://packs/recitations/rovask/18.mp3@0']);
  recitation.play(36);
  recitation.pause();
  await settled();
  expect(heard()).toEqual([]);
  expect(recitation.state.waiting).toBeNull();
});

test.each([
  [180_000, ['rovask/113.mp3@0']],
  [180_001, []],
])('the next surah starts when it comes after %i ms: %j', async (ms, sounds) => {
  const given = { manifest: { files: ALL_FILES }, served: null, here: ['rovask/112'] };
  const { recitation, advance, heard, lands, settled } = start(given);
  recitation.play(112, 4);
  await settled();
  heard();
  advance(1000);
  expect(recitation.state).toMatchObject({
    player: { status: 'ended' },
    nextWait: { from: 112, surah: 113 },
  });
  advance(ms);
  await lands('done');
  expect(heard()).toEqual(sounds);
  expect(recitation.state.nextWait).toBeNull();
});

test('a surah that is downloaded after the sleep timer has ended doesn’t play', async () => {
  const { recitation, advance, heard, lands, settled } = start({
    manifest: { files: ALL_FILES },
    served: null,
    here: ['rovask/112'],
  });
  recitation.play(112, 4);
  await recitation.setSleep(1);
  advance(1010);
  expect(recitation.state.nextWait).toMatchObject({ surah: 113 });
  advance(60_000);
  heard();
  await lands('done');
  await settled();
  expect(heard()).toEqual([]);
});

test('a playlist speaks in its own voice, the next play in the settings’ again', async () => {
  const here = ['rovask/18', 'rovask/112', 'ur-tolan/18'];
  const { recitation, heard } = start({ here, quran: { playlistVoices: { friday: 'translation' } } });
  recitation.playPlaylist('friday');
  expect(heard()).toEqual(['ur-tolan/18.mp3@0']);
  expect(recitation.state).toMatchObject({ voice: 'translation', player: { queue: { id: 'friday' } } });
  recitation.play(112);
  expect(heard()).toEqual(['rovask/112.mp3@0']);
  expect(recitation.playPlaylist('nobody')).toBe(false);
});

test('another voice goes on at the current ayah, or with the request that waits', async () => {
  const { recitation, heard, change, advance, settled, told, settings } = start({
    manifest: { files: ALL_FILES },
    here: ['rovask/36', 'ur-tolan/36', 'delmir-kasvel/2'],
  });
  recitation.play(36, 5);
  advance(1500);
  heard();
  change({ player: { ...settings().quran.player, voice: 'translation' } });
  expect(heard()).toEqual(['ur-tolan/36.mp3@5000']);
  expect(told.some(({ player }) => player.status === 'idle')).toBe(false);
  change({ player: { ...settings().quran.player, voice: 'recitation' }, reciter: 'delmir-kasvel' });
  await settled(); // it isn't on the phone
  expect(heard()).toEqual(['https://packs/recitations/delmir-kasvel/36.mp3@5000']);

  recitation.pause();
  change({ reciter: 'rovask' });
  expect([recitation.state.player.status, heard()]).toEqual(['idle', []]);
  recitation.play(2, 255);
  change({ reciter: 'delmir-kasvel' });
  expect(heard()).toEqual(['delmir-kasvel/2.mp3@254000']);
});

test('from the lock screen a playlist is stepped through by its parts, anything else by its surahs', () => {
  const { recitation } = start({ here: ['rovask/2', 'rovask/112', 'rovask/113', 'rovask/114'] });
  const at = () => recitation.state.player;
  recitation.playPlaylist('sleep');
  expect(at()).toMatchObject({ surah: 2, ayah: 255, queue: { index: 0, nextSurah: 2 } });
  expect([recitation.stepSurah(-1), recitation.stepSurah(1)]).toEqual([0, 2]);
  expect(at()).toMatchObject({ surah: 2, ayah: 285, queue: { id: 'sleep', index: 1, nextSurah: 112 } });
  for (const surah of [112, 113, 114, 109, 0]) expect(recitation.stepSurah(1)).toBe(surah);
  recitation.play(112);
  expect([recitation.stepSurah(1), at().queue]).toEqual([113, null]);
});

test.each([
  ['is fetched anew', { manifest: { files: ALL_FILES } }, '112'],
  ['is passed over without a network', { offline: true }, '113'],
])('in a playlist a damaged file %s', async (_, network, surah) => {
  const files = ['rovask/112', 'rovask/113', 'rovask/114'];
  const { recitation, advance, heard, settled } = start({
    here: files,
    damaged: files.slice(0, 1),
    ...network,
  });
  recitation.playPlaylist('prayer');
  advance(10);
  await settled();
  advance(10);
  await settled();
  expect(surahs(heard()).at(-1)).toBe(`${surah}@0`);
  expect(recitation.state.player).toMatchObject({ status: 'playing', queue: { id: 'prayer' } });
});

test('a sound that breaks while paused doesn’t play by itself once it is downloaded, but when the user tries again', async () => {
  const { recitation, advance, heard, lands } = start({
    manifest: { files: ALL_FILES },
    served: null,
    here: ['rovask/112'],
    damaged: ['rovask/112'],
  });
  recitation.play(112, 2);
  recitation.pause();
  advance(10);
  expect(recitation.state).toMatchObject({
    player: { status: 'error' },
    waiting: { ayah: 2, why: 'failed' },
  });
  heard();
  await lands('done');
  expect(heard()).toEqual([]);

  recitation.retryNext();
  await lands('done');
  expect(heard().at(-1)).toBe('rovask/112.mp3@1000');
  expect(recitation.state.player.status).toBe('playing');
});

test('while a translation is downloaded, the current surah comes first, and its translation is played', async () => {
  const { recitation, downloads, asked, lands, advance, heard, settled } = start({
    manifest: { files: ALL_FILES },
    here: ['rovask/18'],
    closed: ['ur-tolan'],
    quran: { player: { ...defaultSettings().quran.player, voice: 'both' } },
  });
  recitation.play(18, 10);
  const urdu = translationVoice();
  if (urdu) downloads.start(urdu);
  await settled();
  expect(asked.at(-1)).toBe('18.mp3');
  await lands('done');
  advance(1010);
  expect(heard()).toEqual(['rovask/18.mp3@9000', 'ur-tolan/18.mp3@9000']);
});

test('after the sleep timer has ended, a newly chosen voice doesn’t start, but a new request plays', async () => {
  const { recitation, advance, change, heard, lands, settled } = start({
    manifest: { files: ALL_FILES },
    served: null,
    here: ['rovask/2'],
  });
  recitation.play(2);
  await recitation.setSleep(1);
  change({ reciter: 'delmir-kasvel' });
  await settled();
  advance(60_000);
  heard();
  for (const _ of ['what was fetched ahead', 'the surah']) await lands('done');
  expect(recitation.hasAudio(2)).toBe(true);
  expect(heard()).toEqual([]);
  recitation.play(2);
  expect(heard()).toEqual(['delmir-kasvel/2.mp3@0']);
});

test('the time to sleep holds when another voice takes over', async () => {
  const { recitation, advance } = start({
    here: ['rovask/2', 'ur-tolan/18'],
    quran: { playlistVoices: { friday: 'translation' } },
  });
  recitation.play(2);
  await recitation.setSleep(1);
  advance(40_000);
  recitation.playPlaylist('friday');
  advance(19_000);
  expect(recitation.state.player).toMatchObject({ status: 'playing', surah: 18 });
  advance(1000);
  expect(recitation.state.player).toMatchObject({ status: 'paused', sleep: null });
});

/** The surahs that were played, without what is said before them. */
const surahs = (heard: string[]) => heard.map((sound) => sound.replace(/^.*rovask.(.*).mp3/, '$1'));

test('a playlist is heard from its first part on, and the rest comes in time', async () => {
  const { recitation, heard, settled, lands, advance, asked } = start({
    manifest: { files: ALL_FILES },
    here: ['rovask/113'],
  });
  recitation.playPlaylist('prayer');
  expect(recitation.state.waiting).toMatchObject({ surah: 112, why: 'coming', queue: { id: 'prayer' } });
  await settled();
  expect(surahs(heard())).toEqual(['112@0']);
  advance(100);
  await lands('done');
  expect(asked).toEqual(['112.mp3', '114.mp3']);
  advance(4010);
  expect(surahs(heard())).toEqual(['113@0']);
  advance(5010);
  await settled();
  expect(surahs(heard())).toEqual(['114@0']);
  expect(recitation.state.player.queue).toMatchObject({ id: 'prayer', index: 2 });
  advance(6010);
  expect(recitation.state.player).toMatchObject({ status: 'ended', queue: null });
});

test('without a network a playlist plays what is there and names the rest', async () => {
  const { recitation, heard, settled, advance } = start({ offline: true, here: ['rovask/113'] });
  recitation.playPlaylist('prayer');
  await settled();
  expect(surahs(heard())).toEqual(['113@0']);
  const left = (surah: number) => ({ kind: 'queue-skipped', items: [expect.objectContaining({ surah })] });
  expect(recitation.state.player).toMatchObject({ notice: left(112), queue: { index: 1 } });
  advance(5010);
  await settled();
  expect(recitation.state).toMatchObject({
    player: { status: 'ended' },
    nextWait: { surah: 114, why: 'offline' },
  });
});

test('a playlist without any file on the phone starts when the network is back', async () => {
  const { recitation, heard, settled, net } = start({ offline: true });
  recitation.playPlaylist('prayer', 1);
  await settled();
  expect(recitation.state).toMatchObject({
    player: { status: 'idle' },
    waiting: { surah: 113, why: 'offline' },
  });
  Object.assign(net, { offline: false, manifest: { files: ALL_FILES } });
  recitation.networkBack();
  await settled();
  expect(surahs(heard())).toEqual(['113@0']);
  expect(recitation.state.player.queue).toMatchObject({ id: 'prayer', index: 1, count: 3 });
});

test('a range that was chosen for another surah than the paused one is repeated there', () => {
  const { recitation, advance, heard } = start({ here: ['rovask/108', 'rovask/109', 'rovask/112'] });
  recitation.play(112);
  recitation.pause();
  recitation.setRepeat({ what: 'range', count: 2, range: { surah: 108, from: 1, to: 2 } });
  recitation.play(108);
  advance(4100);
  expect(recitation.state.player).toMatchObject({ surah: 108, ayah: 3 });
  expect(surahs(heard())).toEqual(['112@0', '108@0', '108@0']);
});

test('a repeat that is done turns itself off, and so does a range that is left', () => {
  const { recitation, advance, change } = start({
    here: ['rovask/112', 'rovask/114'],
    quran: { playlistVoices: { prayer: 'both' } },
  });
  recitation.play(112);
  recitation.setRepeat({ what: 'ayah', count: 2 });
  advance(2100);
  expect(recitation.state.repeat).toMatchObject({ what: 'off', count: 2 });
  recitation.setRepeat({ what: 'range', count: 0, range: { surah: 112, from: 1, to: 2 } });
  advance(4000);
  expect(recitation.state.player.ayah).toBeLessThan(3);
  recitation.play(114);
  expect(recitation.state.repeat).toMatchObject({ what: 'off', range: null });
  recitation.setRepeat({ what: 'range', range: { surah: 114, from: 1, to: 2 } });
  recitation.playPlaylist('prayer'); // begins with 112, and has a voice of its own
  expect(recitation.state.repeat).toMatchObject({ what: 'off', range: null });
  const { player } = defaultSettings().quran;
  change({ player: { ...player, repeat: 'surah', repeatCount: 5 } });
  expect(recitation.state.repeat).toMatchObject({ what: 'surah', count: 5 });
});
