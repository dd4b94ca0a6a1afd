import type { Settings } from '@/core/document/document';
import { SCENE_IDS, type SceneId } from '@/core/document/terms';
import { prayersAt } from '@/core/document/updaters';
import { MINUTE_MS } from '@/core/numbers';
import { dayNumberOf } from '@/core/prayer/civil-date';
import type { PrayerContext } from '@/core/prayer/context';
import { tryCalculate } from '@/core/prayer/day';
import type { TextKey } from '@/core/text/en';

// The background pictures: each day shows another place, in the light of the current prayer time.

const CATEGORIES = ['mosques', 'nature', 'cosmos'] as const;

export type ScenePlace = {
  id: SceneId;
  category: (typeof CATEGORIES)[number];
  nameKey: TextKey;
  /** Only reviewed places are shown or offered. */
  reviewed: boolean;
};

const EARTHLY: Partial<Record<SceneId, ScenePlace['category']>> = {
  'coast-domes': 'mosques',
  'lake-mosque': 'mosques',
  'misty-valley': 'nature',
};

export const PLACES: readonly ScenePlace[] = SCENE_IDS.map((id) => ({
  id,
  category: EARTHLY[id] ?? 'cosmos',
  nameKey: `place.${id}`,
  reviewed: true,
}));

/** The place of a calendar day: the chosen one, or each in its turn, the kinds taking turns as well. */
export function placeForDay(
  places: readonly ScenePlace[],
  date: Date,
  choice: string,
): ScenePlace | undefined {
  const reviewed = places.filter((each) => each.reviewed);
  const chosen = reviewed.find(({ id }) => id === choice);
  if (chosen || reviewed.length === 0) return chosen;
  return alternate(reviewed).at(dayNumberOf(date) % reviewed.length);
}

export const KEYFRAMES = ['fajr', 'sunrise', 'day', 'dhuhr', 'asr', 'maghrib', 'isha', 'qiyam'] as const;
export type Keyframe = (typeof KEYFRAMES)[number];

export type KeyframeStart = { keyframe: Keyframe; start: Date };

/** The picture turns from one keyframe into the other; `t` tells how far it has come, from 0 to 1. */
export type KeyframeBlend = { from: Keyframe; to: Keyframe; t: number };

const SUNRISE_MINUTES = 60;
const ISHA_MINUTES = 120;
const CROSSFADE_MINUTES = 10;

export function keyframeStarts({ today }: Pick<PrayerContext, 'today'>): KeyframeStart[] {
  const starts: Record<Keyframe, Date> = {
    ...today,
    day: new Date(Number(today.sunrise) + SUNRISE_MINUTES * MINUTE_MS),
    qiyam: new Date(Number(today.isha) + ISHA_MINUTES * MINUTE_MS),
  };
  return KEYFRAMES.map((keyframe) => ({ keyframe, start: starts[keyframe] }));
}

export function keyframeAt(context: Pick<PrayerContext, 'at' | 'today'>): KeyframeBlend {
  // Not the latest start but the last in order: on a short winter day dhuhr comes before "day" would begin.
  const begun = keyframeStarts(context).findLast(({ start }) => start <= context.at);
  if (!begun) return { from: 'qiyam', to: 'qiyam', t: 1 };
  const to = begun.keyframe;
  const t = Math.min(1, (Number(context.at) - Number(begun.start)) / (CROSSFADE_MINUTES * MINUTE_MS));
  const before = KEYFRAMES.at(KEYFRAMES.indexOf(to) - 1) ?? 'qiyam';
  return { from: t < 1 ? before : to, to, t };
}

/** The light of this moment; that of the night where the place has no prayer times. */
export function keyframeNow(now: Date, settings: Settings): Keyframe {
  const context = tryCalculate(() => prayersAt(now, settings));
  return context ? keyframeAt(context).to : 'qiyam';
}

function alternate(places: readonly ScenePlace[]): ScenePlace[] {
  const kinds = CATEGORIES.map((category) => places.filter((each) => each.category === category));
  return places.flatMap((_, turn) => kinds.flatMap((kind) => kind.slice(turn, turn + 1)));
}
