import type { PendingPlay, PlayerStatus } from '@/core/player/state';
import { MINI_PLAYER_HEIGHT } from './tabs';

// When the mini player shows, and how much room it takes.

/** Stack routes under which the mini player is never drawn; the tabs draw their own. */
const MINI_PLAYER_HIDDEN_ROUTES = [
  '(tabs)',
  'surah/[n]',
  'hifz/lesson',
  'hifz/tasmi',
  'hifz/learn',
  'hifz/session',
  'hifz/contribute',
  'listen',
  'adhan',
  'adhan-sound',
  'fast-later',
  'first-run',
  'car',
];

/** Routes that keep clear of the bottom inset by themselves. */
const MINI_ROOM_OWN_INSET_ROUTES = ['downloads', 'masjid-page', 'masjid-add'];

/** Between the bar of the stack and the bottom safe edge. */
export const STACK_MINI_GAP = 12;
const STACK_MINI_ROOM = MINI_PLAYER_HEIGHT + 2 * STACK_MINI_GAP;

const isSounding = (status: PlayerStatus) => status === 'playing' || status === 'loading';

/** The requested recitation that is still loading, unless something else plays meanwhile. */
export const gettingReady = (status: PlayerStatus, waiting: PendingPlay | null) =>
  isSounding(status) ? null : waiting;

/** A paused player hides on the bare tabs, where it would stand on the picture. */
export const miniPlayerShows = (status: PlayerStatus, bare: boolean, busy = false) =>
  isSounding(status) || busy || (status === 'paused' && !bare);

export const miniPlayerOnStack = (route: string) =>
  route !== '' && !MINI_PLAYER_HIDDEN_ROUTES.includes(route);

/** The room that a stack screen keeps free below its content for the mini player. */
export function stackMiniRoom(shows: boolean, route: string, bottomInset: number): number {
  if (!shows || !miniPlayerOnStack(route)) return 0;
  return STACK_MINI_ROOM + (MINI_ROOM_OWN_INSET_ROUTES.includes(route) ? 0 : bottomInset);
}

/** The name under which the stack declares the route of the router's segments. */
export function routeOfSegments(segments: readonly string[]): string {
  if (!segments.length || segments[0] === '(tabs)') return '(tabs)';
  const route = segments.join('/');
  return route === 'hifz' || route === 'tvs' ? `${route}/index` : route;
}
