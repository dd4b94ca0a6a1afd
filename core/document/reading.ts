import * as v from 'valibot';
import { isRecord, type UnknownRecord } from '@/core/json';
import { FARD } from '@/core/prayer/terms';
import { SURAHS } from '@/core/quran/surahs';
import { AYAH_COUNT, nearestAyah, PAGE_COUNT } from '@/core/quran/units';
import { truncateTrimmed } from '@/core/text/truncate';
import {
  anyArray,
  integerBetween,
  listOf,
  nonEmpty,
  numberBetween,
  oneOf,
  optional,
  orNull,
  record,
  roundedBetween,
  trimmedText,
} from './fields';
import { PLAN_GOALS, PLAN_HIST_MAX, PLAN_LOG_MAX, PLAN_PERIODS, PLAN_WHENS } from './plan-terms';
import {
  BOOKMARKS_MAX,
  HIJRI_YEAR_MAX,
  HIJRI_YEAR_MIN,
  NOTE_MAX_CHARS,
  NOTES_MAX,
  OWN_PLAYLIST_ITEMS_MAX,
  OWN_PLAYLISTS_MAX,
  PLAYLIST_NAME_MAX,
  READING_COLORS,
  READING_NAME_MAX,
  READINGS_MAX,
  VOICE_MODES,
} from './terms';

// Schemas of what the user collects while reading: places, bookmarks, notes, playlists and plans.

/** Reading and playlist ids. */
export const userItemId = v.pipe(v.string(), v.regex(/^[\w-]{1,40}$/));

const place = { surah: integerBetween(1, 114), ayah: integerBetween(1, 286) };

/** Whether the Quran has this ayah. Takes any numbers, such as damaged stored ones. */
export const isAyah = (surah: number, ayah: number) =>
  Number.isInteger(surah) && Number.isInteger(ayah) && ayah >= 1 && ayah <= (SURAHS[surah - 1]?.ayahs ?? 0);

/** A record with a `surah` and an `ayah` that exists, and more fields. */
export const ayahRecord = <Entries extends v.ObjectEntries>(entries: Entries) =>
  v.pipe(
    record({ ...place, ...entries }),
    v.check((at) => isAyah((at as ReadingPlace).surah, (at as ReadingPlace).ayah)),
  );

export type ReadingPlace = { surah: number; ayah: number };
export const readingPlaceSchema = ayahRecord({});

/** A bookmark with a page marks the whole page, and its ayah is the first one there. */
export type Bookmark = v.InferOutput<typeof bookmarkSchema>;
const bookmarkSchema = ayahRecord({
  at: v.fallback(numberBetween(0, 1e13), 0),
  page: optional(roundedBetween(1, PAGE_COUNT)),
});

/** Oldest first. */
export const bookmarksSchema = v.pipe(
  listOf(bookmarkSchema),
  v.transform((bookmarks) =>
    distinct(bookmarks, ({ surah, ayah, page }) => page ?? noteKey(surah, ayah)).slice(-BOOKMARKS_MAX),
  ),
);

/** A named place to continue reading from. The user can have several, such as a khatmah and a tafsir. */
export type Reading = ReadingPlace & { id: string; name: string; color: (typeof READING_COLORS)[number] };
const readingSchema = v.pipe(
  record({
    surah: v.pipe(v.number(), v.integer()),
    ayah: v.pipe(v.number(), v.integer()),
    id: userItemId,
    name: nonEmpty(trimmedText(READING_NAME_MAX)),
    color: optional(v.picklist(READING_COLORS)),
  }),
  // An ayah that doesn't exist becomes the nearest one: the user's place must not get lost.
  v.transform((reading) => ({ ...reading, ...nearestAyah(reading.surah, reading.ayah) })),
);

export const readingsSchema = v.pipe(
  listOf(readingSchema),
  v.transform((readings): Reading[] =>
    distinct(readings, ({ id }) => id)
      .slice(0, READINGS_MAX)
      .map((reading, at) => ({ ...reading, color: reading.color ?? READING_COLORS[at] })),
  ),
);

/** The ayahs `from` to `to` of one surah. */
export type PlaylistPart = { surah: number; from: number; to: number };

/** Checks by hand, since a schema would be slow for thousands of parts. */
function playlistItem(value: unknown): PlaylistPart | null {
  const { surah, from, to } = (value ?? {}) as PlaylistPart;
  return isAyah(surah, from) && isAyah(surah, to) && from <= to ? { surah, from, to } : null;
}

export type Playlist = v.InferOutput<typeof playlistSchema>;
const playlistSchema = record({
  id: userItemId,
  name: nonEmpty(trimmedText(PLAYLIST_NAME_MAX)),
  items: v.fallback(
    v.pipe(
      anyArray,
      v.transform((parts) =>
        parts
          .map(playlistItem)
          .filter((part) => part !== null)
          .slice(0, OWN_PLAYLIST_ITEMS_MAX),
      ),
    ),
    () => [],
  ),
  voice: optional(v.picklist(VOICE_MODES)),
});

export const playlistsSchema = v.pipe(
  listOf(playlistSchema),
  v.transform((playlists) => distinct(playlists, ({ id }) => id).slice(0, OWN_PLAYLISTS_MAX)),
);

export const noteKey = (surah: number, ayah: number) => `${surah}:${ayah}`;
export const noteText = (text: string) => truncateTrimmed(text, NOTE_MAX_CHARS);

/** Notes by `noteKey`, oldest first. */
export type Notes = Record<string, string>;
export const notesSchema = v.fallback(
  v.pipe(
    v.custom<UnknownRecord>(isRecord),
    v.transform((stored): Notes => {
      const notes = Object.entries(stored).flatMap(([key, value]) => {
        const [, surah, ayah] = /^(\d{1,3}):(\d{1,3})$/.exec(key)?.map(Number) ?? [];
        const text = typeof value === 'string' && noteText(value);
        return text && isAyah(surah, ayah) ? [[noteKey(surah, ayah), text] as const] : [];
      });
      return Object.fromEntries(Object.entries(Object.fromEntries(notes)).slice(-NOTES_MAX));
    }),
  ),
  () => ({}),
);

const isPlanDay = (day: unknown): day is number =>
  Number.isInteger(day) && (day as number) >= 0 && (day as number) <= 1_000_000;
const planDay = v.custom<number>(isPlanDay);
const ayahIndex = integerBetween(0, AYAH_COUNT - 1);
const inOrder = <Range extends { from: number; to: number }>({ from, to }: Range) => from <= to;

const anyPlan = {
  reading: userItemId,
  startDay: planDay,
  startIdx: ayahIndex,
  /** Index of the next ayah to read; `AYAH_COUNT` when the Quran is finished. */
  pos: integerBetween(0, AYAH_COUNT),
};

export type TodayShare = v.InferOutput<typeof todayShareSchema>;
const todayShareSchema = v.pipe(
  v.object({ day: planDay, from: ayahIndex, to: ayahIndex, pages: integerBetween(1, PAGE_COUNT) }),
  v.check(inOrder),
);

/** Reads the whole Quran in a number of days, with a share for each day. */
export type PacedPlan = v.InferOutput<typeof pacedPlanSchema>;
const pacedPlanSchema = v.object({
  ...anyPlan,
  kind: v.optional(v.literal('paced'), 'paced'),
  remind: v.fallback(v.boolean(), true),
  goal: v.picklist(PLAN_GOALS),
  days: integerBetween(1, 3660),
  /** The prayers after which the user reads. */
  after: v.fallback(
    v.pipe(
      v.array(v.unknown()),
      v.transform((prayers) => FARD.filter((prayer) => prayers.includes(prayer))),
      v.minLength(1),
    ),
    () => [...FARD],
  ),
  today: orNull(todayShareSchema),
  /** The days on which the user finished their share. */
  hist: v.fallback(
    v.pipe(
      anyArray,
      v.transform((days) => [...new Set(days.filter(isPlanDay))].sort((a, b) => a - b).slice(-PLAN_HIST_MAX)),
    ),
    () => [],
  ),
});

export type PlanLogEntry = v.InferOutput<typeof planLogEntrySchema>;
const planLogEntrySchema = v.pipe(
  v.object({
    day: planDay,
    at: v.picklist(PLAN_PERIODS),
    from: ayahIndex,
    to: ayahIndex,
    ts: v.fallback(numberBetween(0, 1e15), 0),
  }),
  v.check(inOrder),
);

/** Reads at the user's own pace, and logs the sittings. */
export type OwnPlan = v.InferOutput<typeof ownPlanSchema>;
const ownPlanSchema = v.pipe(
  v.object({
    ...anyPlan,
    kind: v.literal('own'),
    remind: orNull(v.boolean()),
    when: oneOf(PLAN_WHENS, 'any'),
    log: v.pipe(
      listOf(planLogEntrySchema),
      v.transform((log) => log.slice(-PLAN_LOG_MAX)),
    ),
  }),
  v.transform((plan) => ({ ...plan, remind: plan.remind ?? plan.when !== 'any' })),
);

export type QuranPlan = PacedPlan | OwnPlan;

/** At most one for each reading. */
export const plansSchema = v.pipe(
  listOf(v.union([pacedPlanSchema, ownPlanSchema])),
  v.transform((plans): QuranPlan[] => distinct(plans, ({ reading }) => reading)),
);

/** Whether the user wants to count a season's fasts, and the Hijri year in which they answered. */
export type YearlyOptIn = v.InferOutput<typeof yearlyOptInSchema>;
const yearlyFields = v.object({
  optIn: v.fallback(v.boolean(), false),
  askedYear: orNull(roundedBetween(HIJRI_YEAR_MIN, HIJRI_YEAR_MAX)),
});
export const yearlyOptInSchema = v.fallback(
  v.pipe(
    yearlyFields,
    v.transform(({ optIn, askedYear }) => ({ optIn: optIn && askedYear !== null, askedYear })),
  ),
  () => ({ optIn: false, askedYear: null }),
);

/** Keeps the first entry of each key. */
function distinct<Entry>(entries: readonly Entry[], kindOf: (entry: Entry) => unknown): Entry[] {
  const seen = new Set<unknown>();
  return entries.filter((entry) => !seen.has(kindOf(entry)) && seen.add(kindOf(entry)));
}
