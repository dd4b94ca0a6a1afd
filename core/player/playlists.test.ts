import { expect, test } from 'vitest';
import { defaultSettings } from '@/core/document/document';
import type { Playlist } from '@/core/document/reading';
import {
  addToPlaylist,
  createPlaylist,
  deletePlaylist,
  findPlaylist,
  insertPlaylistPart,
  movePlaylistPart,
  newPlaylistId,
  playlistAyahs,
  playlistPartAt,
  playlistVoice,
  playlistVoicesFor,
  READY_PLAYLISTS,
  removeFromPlaylist,
  renamePlaylist,
  restorePlaylist,
  withPlaylistVoice,
} from './playlists';

const [A, B, C] = [1, 2, 3].map((from) => ({ surah: 2, from, to: 5 }));
const LISTS: Playlist[] = [{ id: 'u1', name: 'Mine', items: [A, B, C] }];
const full = (count: number): Playlist[] =>
  Array.from({ length: count }, (_, at) => ({ id: `u${at}`, name: 'x', items: [] }));

test('the ready lists hold what they should', () => {
  expect(READY_PLAYLISTS.map(({ id, items }) => [id, playlistAyahs(items)])).toEqual([
    ['sleep', 24],
    ['night', 186],
    ['prayer', 15],
    ['ruqyah', 22],
    ['friday', 110],
    ['kursi', 1],
  ]);
  const { items } = READY_PLAYLISTS[0];
  expect([286, 255, 284].map((ayah) => playlistPartAt(items, 2, ayah))).toEqual([1, 0, -1]);
  expect(findPlaylist('sleep', [{ id: 'sleep', name: 'Mine', items: [] }])?.ready).toBe(READY_PLAYLISTS[0]);
});

test('an own list is made with a clean name and a part that exists', () => {
  const made = createPlaylist([], `  My \n  list ${'x'.repeat(60)}`, 0, { surah: 2, from: 1.9, to: 5.2 });
  expect(made?.lists[0]).toEqual({
    id: 'u0',
    name: `My list ${'x'.repeat(32)}`,
    items: [{ surah: 2, from: 1, to: 5 }],
  });
  expect(createPlaylist([], 'x', 0, { surah: 2, from: 1, to: 287 })?.lists[0].items).toEqual([]);
  expect(createPlaylist([], ' \n ', 0)).toBeNull();
  expect(createPlaylist(full(24), 'x', 0)).toBeNull();
  expect(newPlaylistId(full(3), 0)).toBe('u3');
});

test('parts are added, moved and taken out, and put back where they were', () => {
  const items = (lists: readonly Playlist[]) => lists[0].items;
  expect(items(movePlaylistPart(LISTS, 'u1', 0, 2))).toEqual([B, C, A]);
  expect(items(movePlaylistPart(LISTS, 'u1', 2, 0))).toEqual([C, A, B]);
  const without = removeFromPlaylist(LISTS, 'u1', 1);
  expect(items(without)).toEqual([A, C]);
  expect(insertPlaylistPart(without, 'u1', 1, B)).toEqual(LISTS);
  expect(items(addToPlaylist(LISTS, 'u1', A))).toEqual([A, B, C, A]);
  expect(restorePlaylist(deletePlaylist(LISTS, 'u1'), LISTS[0], 9)).toEqual(LISTS);
});

test('what changes nothing, or has no room, gives the very same lists', () => {
  const crowded: Playlist[] = [{ id: 'u1', name: 'Mine', items: Array(120).fill(A) }];
  expect(addToPlaylist(crowded, 'u1', A)).toBe(crowded);
  for (const same of [
    addToPlaylist(LISTS, 'sleep', A),
    addToPlaylist(LISTS, 'u1', { surah: 115, from: 1, to: 1 }),
    addToPlaylist(LISTS, 'u1', { surah: 2, from: 5, to: 4 }),
    removeFromPlaylist(LISTS, 'u1', 3),
    movePlaylistPart(LISTS, 'u1', 1, 1),
    renamePlaylist(LISTS, 'u1', ' Mine '),
    deletePlaylist(LISTS, 'u2'),
    restorePlaylist(LISTS, LISTS[0], 0),
  ])
    expect(same).toBe(LISTS);
});

test('each list speaks in its own voice, but the recited ones never in translation alone', () => {
  const blank = defaultSettings();
  const translated = {
    ...blank,
    quran: {
      ...blank.quran,
      playlists: LISTS,
      player: { ...blank.quran.player, voice: 'translation' as const },
    },
  };
  expect(playlistVoicesFor('kursi')).toEqual(['recitation', 'both']);
  expect(['sleep', 'friday', 'u1'].map((id) => playlistVoice(translated, id))).toEqual([
    'recitation',
    'translation',
    'translation',
  ]);
  expect(withPlaylistVoice(translated, 'ruqyah', 'translation')).toBe(translated);
  for (const id of ['ruqyah', 'u1']) {
    const both = withPlaylistVoice(translated, id, 'both');
    expect(playlistVoice(both, id)).toBe('both');
    expect(withPlaylistVoice(both, id, 'both')).toBe(both);
  }
});
