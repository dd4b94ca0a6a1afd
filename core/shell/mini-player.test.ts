import { expect, test } from 'vitest';
import type { PendingPlay } from '@/core/player/state';
import { gettingReady, miniPlayerShows, routeOfSegments, stackMiniRoom } from './mini-player';

test('the mini player shows while something sounds or is awaited; paused, only off the bare tabs', () => {
  const waiting: PendingPlay = { surah: 2, ayah: 1, why: 'coming' };
  expect(miniPlayerShows('paused', true)).toBe(false);
  expect(miniPlayerShows('paused', false)).toBe(true);
  expect(miniPlayerShows('idle', false)).toBe(false);
  expect(miniPlayerShows('idle', true, true)).toBe(true);
  expect(gettingReady('playing', waiting)).toBe(null);
  expect(gettingReady('paused', waiting)).toBe(waiting);
});

test('stack screens keep room for it under the names that the stack declares', () => {
  expect(['downloads', 'calendar', 'listen', ''].map((route) => stackMiniRoom(true, route, 24))).toEqual([
    82, 106, 0, 0,
  ]);
  expect(stackMiniRoom(false, 'calendar', 24)).toBe(0);
  expect(
    [[], ['(tabs)', 'quran'], ['hifz'], ['hifz', 'portion'], ['surah', '[n]']].map(routeOfSegments),
  ).toEqual(['(tabs)', '(tabs)', 'hifz/index', 'hifz/portion', 'surah/[n]']);
});
