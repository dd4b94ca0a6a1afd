import type { Settings } from '@/core/document/document';
import type { PlaylistPart } from '@/core/document/reading';
import type { VoiceMode } from '@/core/document/terms';
import { toCalcSettings } from '@/core/document/updaters';
import { DAY_MS, MINUTE_MS } from '@/core/numbers';
import { playlistForNow } from '@/core/player/for-now';
import {
  playlistVoice,
  READY_PLAYLISTS,
  RECITED_ONLY_PLAYLISTS,
  type ReadyPlaylist,
} from '@/core/player/playlists';
import { playlistSize } from '@/core/player/texts';
import { addDays, placeDateAt, zoneInstant } from '@/core/prayer/civil-date';
import { computePrayerContext, type PrayerContext } from '@/core/prayer/context';
import { tryCalculate } from '@/core/prayer/day';
import type { I18n } from '@/core/text/i18n';

// The playlists as a car shows them. The user may drive for a week without opening the app, so the car gets the
// playlist for each hour in advance.

/** `until` is the first instant after it; all times in ms. */
export type ForNowWindow = { from: number; until: number; playlist: ReadyPlaylist['id'] };

export type CarListenRow = {
  id: string;
  kind: 'own' | 'ready';
  title: string;
  subtitle: string;
  art: string;
  arabic: string;
  tone: ReadyPlaylist['tone'] | '';
  parts: PlaylistPart[];
  voice: VoiceMode;
  /** Never plays in translation alone. */
  recitedOnly: boolean;
};

export type CarListenLists = { forNow: ForNowWindow[]; own: CarListenRow[]; ready: CarListenRow[] };

export const CAR_FOR_NOW_DAYS = 8;
/** The first instant at which the playlist for after a prayer gives way. */
const AFTER_PRAYER_MS = 45 * MINUTE_MS + 1;

let latest: { key: string; windows: ForNowWindow[] } | undefined;

/**
 * Returns which playlist suits when, from today on. Cached, because it needs eight days of prayer times, and the
 * library is written after each ayah.
 */
function cachedForNow(settings: Settings, now: Date): ForNowWindow[] {
  const { zone = '' } = settings.location;
  const date = placeDateAt(now, zone);
  const calc = toCalcSettings(settings);
  const key = JSON.stringify([date, settings.setupComplete, calc]);
  if (latest?.key !== key) {
    const contextAt = (at: Date) =>
      settings.setupComplete ? tryCalculate(() => computePrayerContext(at, calc)) : null;
    const windows = forNowWindows(contextAt, zoneInstant(date, 0, zone), CAR_FOR_NOW_DAYS, zone);
    latest = { key, windows };
  }
  return latest.windows;
}

export function carListen(settings: Settings, i18n: I18n, now: Date): CarListenLists {
  const row = (kind: 'own' | 'ready', id: string, title: string, items: readonly PlaylistPart[]) => ({
    id,
    kind,
    title,
    subtitle: playlistSize(items, i18n),
    art: `${kind}:${id}`,
    parts: items.map(({ surah, from, to }) => ({ surah, from, to })),
    voice: playlistVoice(settings, id),
    recitedOnly: RECITED_ONLY_PLAYLISTS.includes(id),
  });
  return {
    forNow: cachedForNow(settings, now),
    own: settings.quran.playlists
      .filter(({ items }) => items.length > 0)
      .map(({ id, name, items }) => ({ ...row('own', id, name, items), arabic: '', tone: '' })),
    ready: READY_PLAYLISTS.map(({ id, name, items, arabic, tone }) => ({
      ...row('ready', id, name, items),
      arabic,
      tone,
    })),
  };
}

/** Returns the playlist that suits each stretch of time. The windows have no gaps, and each has another playlist. */
export function forNowWindows(
  contextAt: (at: Date) => PrayerContext | null,
  start: Date,
  days: number,
  zone: string,
): ForNowWindow[] {
  const end = Number(start) + days * DAY_MS;
  const windows: ForNowWindow[] = [];
  for (let from = Number(start); from < end; ) {
    const at = new Date(from);
    const context = contextAt(at);
    const date = placeDateAt(at, zone);
    const playlist = playlistForNow(context, at, date).id;
    const until = Math.min(
      end,
      ...(context ? changesAfter(context, zoneInstant(addDays(date, 1), 0, zone)) : []),
    );
    const last = windows.at(-1);
    if (last?.playlist === playlist) last.until = until;
    else windows.push({ from, until, playlist });
    from = until;
  }
  return windows;
}

/** Returns the later instants at which another playlist may suit. */
const changesAfter = ({ at, previous, next, today }: PrayerContext, midnight: Date): number[] =>
  [
    Number(midnight),
    Number(next.start),
    Number(previous.start) + AFTER_PRAYER_MS,
    Number(today.fajr),
    Number(today.maghrib),
    Number(today.isha),
  ].filter((change) => change > Number(at));
