/*
 * Checks removals that come as a pair of functions, `apply` and `undo`, both taking the settings
 * of the moment. Each case removes something from the same full document, then restores it and
 * expects the original back, including order and active reading. The remaining tests cover
 * removals that aren't possible and undos that no longer fit the document.
 */
import { expect, test } from 'vitest';
import { defaultSettings, type Settings, withQuran } from '@/core/document/document';
import { partRemoval, playlistRemoval, type Removal, readingRemoval, savedRemoval } from './removals';

const reading = (id: string, surah: number) => ({ id, name: id, color: 'gold' as const, surah, ayah: 1 });
const part = (surah: number) => ({ surah, from: 1, to: 3 });
/**
 * `resume` equals the stored place of the active reading b, so a restored document can match
 * exactly. Two bookmarks share ayah 2:6 and differ in `page`, which shows that removing one kind
 * leaves the other alone.
 */
const full = withQuran(defaultSettings(), {
  readings: [reading('a', 1), reading('b', 18), reading('c', 36)],
  reading: 'b',
  resume: { surah: 18, ayah: 1 },
  bookmarks: [
    { surah: 2, ayah: 1, at: 1 },
    { surah: 2, ayah: 6, at: 2, page: 3 },
    { surah: 2, ayah: 6, at: 3 },
  ],
  playlists: [
    { id: 'u1', name: 'Revision', items: [part(1), part(2), part(3)] },
    { id: 'u2', name: 'Children', items: [] },
  ],
});

test.each<[string, (settings: Settings) => Removal | null]>([
  ['the active reading', (now) => readingRemoval(now, 'b')],
  ['another reading', (now) => readingRemoval(now, 'a')],
  ['an ayah', (now) => savedRemoval(now, { kind: 'ayah', surah: 2, ayah: 6, page: 0 })],
  ['a page', (now) => savedRemoval(now, { kind: 'page', surah: 2, ayah: 6, page: 3 })],
  ['a playlist', (now) => playlistRemoval(now, 'u1')],
  ['a part of a playlist', (now) => partRemoval(now, 'u1', 1)],
])('%s can be removed and restored once', (what, remove) => {
  const removal = remove(full) as Removal;
  const without = removal.apply(full);
  // Guards against an `apply` that does nothing, which would let the comparison after the undo
  // pass by itself.
  expect(without).not.toEqual(full);
  const back = removal.undo(without);
  expect(back).toEqual(full);
  // Only a playlist may hold the same part twice.
  if (what !== 'a part of a playlist') expect(removal.undo(back)).toBe(back);
});

test("what can't be removed gives null", () => {
  // With a single reading left there is nothing to switch to, so no removal is offered.
  const one = withQuran(full, { readings: [reading('a', 1)] });
  expect(readingRemoval(one, 'a')).toBeNull();
  expect(savedRemoval(full, { kind: 'ayah', surah: 3, ayah: 1, page: 0 })).toBeNull();
  expect(playlistRemoval(full, 'sleep')).toBeNull();
  // The playlist exists but is empty, so index 0 names no part.
  expect(partRemoval(full, 'u2', 0)).toBeNull();
});

test("an undo never exceeds a list's limit, and needs its playlist", () => {
  const removal = readingRemoval(full, 'b') as Removal;
  // Four other readings fill the list after b was removed, leaving no room to bring it back.
  const readings = ['a', 'c', 'd', 'e'].map((id) => reading(id, 1));
  const filled = withQuran(full, { readings, reading: 'a' });
  expect(removal.undo(filled)).toBe(filled);
  const gone = partRemoval(full, 'u1', 2) as Removal;
  const without = withQuran(full, { playlists: [] });
  // The part has no playlist to return to, so the undo hands back the same object.
  expect(gone.undo(without)).toBe(without);
});
