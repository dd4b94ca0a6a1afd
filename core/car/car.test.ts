import { expect, test } from 'vitest';
import { reciterPack, translationVoice } from '@/core/content/list';
import { defaultSettings, type Settings, withQuran } from '@/core/document/document';
import { defaultDeviceRecords } from '@/core/document/records';
import { prayersAt } from '@/core/document/updaters';
import { carListenRows } from '@/core/other-devices/car-listen-rows';
import { playlistForNow } from '@/core/player/for-now';
import { placeDateAt, zoneInstant } from '@/core/prayer/civil-date';
import { SURAHS } from '@/core/quran/surahs';
import { movePhoneTo } from '@/core/test-setup';
import { createI18n } from '@/core/text/i18n';
import { carLibrary } from './library';
import { CAR_FOR_NOW_DAYS, carListen, forNowWindows } from './lists';
import { parseCarPlace, parseCarVoice, stampHeard, withCarPlace } from './place';

const zone = 'Africa/Cairo';
const i18n = createI18n();
const settings: Settings = {
  ...defaultSettings(),
  setupComplete: true,
  location: { label: 'Cairo', lat: 30.04, lng: 31.24, zone },
};
const MINUTE = 60_000;

test('for a week the car offers the very list that the phone would offer at that minute', () => {
  movePhoneTo(zone);
  const now = zoneInstant('2026-05-13', 15 * 60, zone);
  const { forNow } = carListen(settings, i18n, now);
  expect(forNow[0].from).toBe(Number(zoneInstant('2026-05-13', 0, zone)));
  const heard = withQuran(settings, { heard: { surah: 1, ayah: 2, playlist: null } });
  expect(carListen(heard, i18n, new Date(Number(now) + MINUTE)).forNow).toBe(forNow); // once a day is enough
  const tomorrow = new Date(Number(now) + 1440 * MINUTE);
  expect(carListen(heard, i18n, tomorrow).forNow[0].from).toBe(forNow[0].from + 1440 * MINUTE);
  let window = 0;
  const wrong: string[] = [];
  for (let at = forNow[0].from; at < forNow[0].from + 8 * 1440 * MINUTE; at += MINUTE) {
    if (at >= forNow[window].until) window += 1;
    const date = new Date(at);
    const { id } = playlistForNow(prayersAt(date, settings), date, placeDateAt(date, zone));
    if (forNow[window]?.playlist !== id) wrong.push(`${date.toISOString()}: ${id}`);
  }
  expect(wrong).toEqual([]);
  for (const [n, { until, playlist }] of forNow.slice(0, -1).entries()) {
    expect([until, playlist === forNow[n + 1].playlist]).toEqual([forNow[n + 1].from, false]);
  }
});

test('without prayer times it is the night’s list all week, and empty lists of one’s own stay out', () => {
  const start = new Date('2026-05-13T00:00Z');
  expect(forNowWindows(() => null, start, CAR_FOR_NOW_DAYS, '')).toEqual([
    { from: Number(start), until: Number(start) + 691_200_000, playlist: 'sleep' },
  ]);
  const playlists = [
    { id: 'u1', name: 'Mornings', items: [{ surah: 2, from: 255, to: 255 }] },
    { id: 'u2', name: 'Nothing yet', items: [] },
  ];
  const { own, ready } = carListen({ ...settings, quran: { ...settings.quran, playlists } }, i18n, start);
  expect(own.map(({ title, subtitle, art }) => [title, subtitle, art])).toEqual([
    ['Mornings', '1 part · 1 ayah', 'own:u1'],
  ]);
  expect(ready).toHaveLength(6);
  const forNow = [{ from: 0, until: 10, playlist: 'friday' as const }];
  const rowsAt = (at: number) => carListenRows({ forNow, own, ready }, at);
  expect([rowsAt(9).forNow?.id, rowsAt(9).ready.length]).toEqual(['friday', 5]);
  expect([rowsAt(10).forNow, rowsAt(10).ready.length]).toEqual([null, 6]);
});

test('the library tells which files are here, and where the others are to be had', () => {
  const pack = reciterPack('rovask');
  const manifest = [{ name: '1.mp3', bytes: 3 * 2 ** 20, sha256: 'a'.repeat(64) }];
  const input = { cues: '', folder: 'file:///quran/rovask', has: (name: string) => name === '2.mp3' };
  const heard = { surah: 36, ayah: 12, playlist: null };
  const chosen = { ...settings, quran: { ...settings.quran, heard } };
  const library = carLibrary({
    settings: chosen,
    device: defaultDeviceRecords(),
    i18n,
    now: new Date('2026-05-13T12:00Z'),
    server: 'http://packs',
    recitation: { ...input, pack, manifest },
    translation: null,
    stamp: { surah: 36, ayah: 12, at: 5 },
  });
  const { surahs } = library.packs.recitation;
  expect([surahs[1], surahs[2]]).toEqual([
    {
      file: '1.mp3',
      url: 'http://packs/recitations/rovask/1.mp3',
      size: '3 MB',
      bytes: 3 * 2 ** 20,
      sha256: 'a'.repeat(64),
      has: false,
    },
    { file: '2.mp3', url: '', size: '', bytes: 0, sha256: '', has: true },
  ]);
  expect(library.surahs).toHaveLength(SURAHS.length);
  expect(library.resume).toEqual({ surah: 36, ayah: 12, at: 5 });
  expect([library.text.place, library.text.voiceTranslation]).toEqual(['{surah} · ayah {ayah}', '']);
  expect(library.adhan).toEqual({ inCar: settings.adhan.inCar, events: expect.any(Array) });
  expect(translationVoice()).not.toBeNull();
});

test('only a whole place counts, and the later one of car and phone', () => {
  const place = { surah: 2, ayah: 255, at: 100 };
  expect(parseCarPlace(JSON.stringify({ ...place, playlist: 'sleep', more: 1 }))).toEqual({
    ...place,
    playlist: 'sleep',
  });
  expect(parseCarPlace({ ...place, playlist: 'a list' })?.playlist).toBeUndefined();
  const wrong = ['', 'no', 7, null, { ...place, surah: 115 }, { ...place, surah: 2.5 }, { ...place, at: 0 }];
  expect(wrong.map(parseCarPlace)).toEqual(wrong.map(() => null));
  expect(parseCarVoice('{"voice":"both","at":"5"}')).toBeNull();

  const heard = { surah: 36, ayah: 1, playlist: null };
  const phone = { ...settings, quran: { ...settings.quran, heard } };
  const taken = (at: number, of = phone) => withCarPlace(of, place, { surah: 36, ayah: 1, at }).quran.heard;
  expect([taken(101), taken(100), taken(0)].map((now) => now?.surah)).toEqual([36, 2, 2]);
  const kept = stampHeard(heard, null, 0);
  expect([stampHeard(heard, kept, 9), stampHeard(heard, kept, 9, true)?.at]).toEqual([kept, 9]);
  expect(stampHeard(null, kept, 9)).toBeNull();
});
