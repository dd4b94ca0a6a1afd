import { isRunning, type PackProgress } from '@/core/content/pack-downloads';
import { packFileName } from '@/core/content/packs';
import type { QuranPack } from '@/core/content/terms';
import { PLAYER_SPEED_OPTIONS } from '@/core/document/terms';
import { clamp } from '@/core/numbers';
import { SURAHS } from '@/core/quran/surahs';
import type { AyahRef } from '@/core/quran/units';
import type { I18n } from '@/core/text/i18n';
import { filePercent } from './quran-flow';
import type { RecitationState } from './recitation';
import { isRepeating } from './repeat';
import type { PlayerSleep } from './sleep';
import { isActive, type PlayerState } from './state';
import { nextWaitText, surahName, waitingText } from './texts';

// What the reader's player shows, and what its buttons do.

/** Where the reader is. */
export type DockPlace = { surah: number; cursor: number };

type Speed = (typeof PLAYER_SPEED_OPTIONS)[number];

const DOCK_SPEED_STEPS = [...PLAYER_SPEED_OPTIONS].sort((a, b) => a - b);

/** Returns the next faster speed, and the slowest after the fastest. */
export const nextDockSpeed = (rate: number): Speed => {
  const at = DOCK_SPEED_STEPS.indexOf(rate as Speed);
  return at < 0 ? 1 : DOCK_SPEED_STEPS[(at + 1) % DOCK_SPEED_STEPS.length];
};

const ayahsOf = (surah: number) => SURAHS[surah - 1]?.ayahs ?? 1;
export const dockCursor = ({ surah, cursor }: DockPlace) => clamp(cursor, 1, ayahsOf(surah));

const isMoving = ({ status }: PlayerState) => status === 'playing' || status === 'loading';

const isPausedAt = ({ status, surah, ayah }: PlayerState, place: DockPlace) =>
  status === 'paused' && surah === place.surah && Math.max(ayah, 1) === dockCursor(place);

/** Whether the dock shows the player's place and not the reader's own: a paused player counts only at the same ayah. */
export const followsPlayer = (player: PlayerState, place: DockPlace) =>
  player.surah > 0 && (isMoving(player) || isPausedAt(player, place));

type PlayPress = 'skipGap' | 'toggle' | 'play' | null;

/** What the play button does. It plays from the reader's ayah, and resumes only there. */
export function playPress(player: PlayerState, place: DockPlace): PlayPress {
  const { status, gap } = player;
  if (status === 'loading') return null;
  if (status === 'playing') return gap ? 'skipGap' : 'toggle';
  return isPausedAt(player, place) ? 'toggle' : 'play';
}

/** Whether the player is paused at a place that the reader has left: the dock's buttons aren't meant for it then. */
export const isElsewhere = (player: PlayerState, place: DockPlace) =>
  isActive(player) && !followsPlayer(player, place);

/** Returns the reader's ayah after a step, or null if the reader stays. */
export function steppedCursor(player: PlayerState, place: DockPlace, step: number): number | null {
  const follows = followsPlayer(player, place);
  if (follows && player.surah !== place.surah) return null;
  const ayah = (follows ? Math.max(player.ayah, 1) : dockCursor(place)) + step;
  return ayah >= 1 && ayah <= ayahsOf(place.surah) ? ayah : null;
}

/** Returns the surah next to the one that plays, or else to the one that is read. `plays` means to play it at once. */
export function steppedSurah(player: PlayerState, place: DockPlace, step: 1 | -1) {
  const from = isMoving(player) ? player.surah : place.surah;
  const surah = from + step;
  return { from, surah: SURAHS[surah - 1] ? surah : null, plays: isMoving(player) };
}

export type DockInput = {
  recited: RecitationState;
  place: DockPlace;
  pack: QuranPack;
  progress: PackProgress | null;
  streaming: boolean;
  rate: number;
  now: number;
  /** The title has room for the ayah's name alone. */
  isNarrow: boolean;
};

export type DockView = ReturnType<typeof dockView>;

export function dockView(input: DockInput, i18n: I18n) {
  const { recited, place, rate, isNarrow } = input;
  const { player, repeat } = recited;
  const { t, number } = i18n;
  const follows = followsPlayer(player, place);
  const shown: AyahRef = follows
    ? { surah: player.surah, ayah: Math.max(player.ayah, 1) }
    : { surah: place.surah, ayah: dockCursor(place) };
  const named = { surah: surahName(shown.surah), ayah: number(shown.ayah) };
  const title = () => {
    if (isNarrow) return t('player.mini.ayah', named);
    if (follows && player.queue)
      return t('player.dock.title.list', { ...named, playlist: player.queue.label });
    return t('player.dock.title', { ...named, count: number(ayahsOf(shown.surah)) });
  };
  const gap = player.status === 'playing' && player.gap;
  const playing = player.status === 'playing' && !gap;
  const repeats = isRepeating(repeat);
  const left = repeat.count
    ? number(Math.max(1, repeat.count - player.reps))
    : t('player.dock.repeat.badge.endless');
  return {
    follows,
    gap,
    isLoading: isMoving(player)
      ? !player.prelude && !player.durationMs
      : (recited.waiting ?? recited.nextWait)?.why === 'coming',
    title: title(),
    line: dockLine(input, follows, i18n),
    voice: input.pack.voice,
    play: {
      icon: playing ? ('pause' as const) : ('play' as const),
      label: t(gap ? 'player.dock.skipWait' : playing ? 'player.dock.pause' : 'player.dock.play'),
    },
    speed: {
      on: rate !== 1,
      text: t('player.dock.speed', { rate: rate.toLocaleString(i18n.locale) }),
      label: t('player.dock.speed.label', { rate: rate.toLocaleString(i18n.locale) }),
    },
    repeat: {
      on: repeats,
      badge: repeats ? left : '',
      label: !repeats
        ? t('player.dock.repeat')
        : repeat.count
          ? t('player.dock.repeat.left', { n: left })
          : t('player.dock.repeat.endless'),
    },
    sleep: sleepLabel(player.sleep, input.now, i18n),
  };
}

type DockLine = {
  text: string;
  retry: boolean;
  long: boolean;
  /** Whether it explains why nothing is heard. */
  silence: boolean;
};

/** What the dock says under its title: why something isn't heard, what is being fetched, or else who recites. */
function dockLine(input: DockInput, follows: boolean, i18n: I18n): DockLine {
  const { recited, place, pack, progress, streaming } = input;
  const { player, nextWait, waiting } = recited;
  const { t, number } = i18n;
  const line = (text: string): DockLine => ({ text, retry: false, long: false, silence: false });
  const why = (text: string, long = false, retry = false) => ({ text, retry, long, silence: true });
  if (nextWait && !isMoving(player))
    return why(nextWaitText(nextWait, i18n), true, nextWait.why !== 'coming');
  // Also shown while another surah still plays.
  const failed = waiting && waitingText(waiting, i18n);
  if (failed) return why(failed, true, true);
  if (!isMoving(player)) {
    if (follows && player.sajdah) return why(t('quran.sajdahPause'));
    if (player.status === 'error' && player.surah === place.surah && !waiting)
      return why(t('quran.audioFailed'));
  }
  if (follows && streaming) {
    const percent = progress ? filePercent(progress, packFileName(pack, player.surah)) : 0;
    return line(t('quran.stream.playing', { percent: number(percent) }));
  }
  if (!waiting) return line(pack.voice);
  const comes = progress && isRunning(progress);
  return line(
    comes ? t('player.dock.downloading', { surah: surahName(waiting.surah) }) : t('quran.loadingAudio'),
  );
}

function sleepLabel(sleep: PlayerSleep | null, now: number, { t, number }: I18n): string {
  if (!sleep) return '';
  if (sleep.kind !== 'time') return t(`player.dock.sleep.${sleep.kind}`);
  const minutes = Math.max(1, Math.ceil((sleep.endsAt - now) / 60_000));
  return t('player.dock.sleep.minutes', { n: number(minutes) });
}
