import * as v from 'valibot';
import { listOf, orNull } from '@/core/document/fields';
import { isRecord, recordOrEmpty, type UnknownRecord } from '@/core/json';
import type { Portion } from '@/core/quran/units';
import type { TasmiReport } from './report';

// Stores years of the user's work: what they learned, how their revision goes, and each checked recitation.

export const SESSIONS_KEPT = 200;
export const REVISION_KINDS = ['recent', 'old'] as const;
export type RevisionKind = (typeof REVISION_KINDS)[number];

export type LessonMark = 'clean' | 'prompted' | 'stumbled' | 'known';

const number = v.custom<number>((value) => typeof value === 'number');
const wholeNumber = v.custom<number>(Number.isInteger);

/** A run of ayahs with its other fields. Rejects runs that can't exist. */
const run = <Entries extends v.ObjectEntries>(entries: Entries) =>
  v.pipe(
    v.object({ surah: wholeNumber, from: wholeNumber, to: wholeNumber, ...entries }),
    v.check((value) => {
      const { surah, from, to } = value as unknown as Portion;
      return surah >= 1 && surah <= 114 && from >= 1 && to >= from && to <= 286;
    }),
  );

const lessonSchema = run({
  day: wholeNumber,
  mark: v.picklist(['clean', 'prompted', 'known']),
  /** The juz, if the user marked the whole of it as known. */
  juz: v.fallback(v.optional(wholeNumber), undefined),
});
/** Ayahs learned on a day. "known" marks those that the user knew before. */
export type LessonEntry = v.InferOutput<typeof lessonSchema>;

const revisionMark = v.fallback(v.optional(v.picklist(['clean', 'prompted', 'stumbled'])), undefined);
const revised = v.object({ recent: revisionMark, old: revisionMark });

const stumbled = v.fallback(
  v.optional(
    v.pipe(
      v.object({ day: wholeNumber, portions: listOf(run({})) }),
      v.check(({ portions }) => portions.length > 0),
    ),
  ),
  undefined,
);

const lastSchema = v.object({
  day: wholeNumber,
  portions: listOf(run({})),
  /** The next day continues after this ayah. */
  upTo: v.fallback(v.optional(v.object({ surah: wholeNumber, ayah: wholeNumber })), undefined),
});
export type LastRevision = v.InferOutput<typeof lastSchema>;
const last = v.fallback(v.optional(lastSchema), undefined);

const progressSchema = run({
  day: wholeNumber,
  step: v.pipe(wholeNumber, v.minValue(0), v.maxValue(3)),
  index: v.pipe(wholeNumber, v.minValue(0)),
});
/** Where to continue an unfinished lesson, on the same day only. */
export type LessonProgress = v.InferOutput<typeof progressSchema>;

const strengthSchema = run({ box: number, due: number, lastAt: v.any(), sessions: v.any() });
/** How well the user remembers a portion. */
export type ReviewStrength = Portion & {
  box: number;
  due: number;
  lastAt: number;
  sessions: number;
};

/** By hand, since a schema would be slow for years of recitations. Checks what the screens can't do without. */
function isReport(report: unknown): report is TasmiReport {
  if (!isRecord(report) || !v.is(run({}), report.range)) return false;
  const { at, ayahs, words, twin } = report;
  const isDated = typeof at === 'number' && !Number.isNaN(new Date(at).getTime());
  const { from, to } = recordOrEmpty(twin);
  return (
    isDated &&
    isRecords(ayahs, ({ events }) => isRecords(events)) &&
    isRecords(words ?? []) &&
    isRecords(twin ? [from, to] : [])
  );
}

const isRecords = (list: unknown, has: (entry: UnknownRecord) => boolean = () => true) =>
  Array.isArray(list) && list.every((entry) => isRecord(entry) && has(entry));

const sessionSchema = v.object({
  id: v.string(),
  report: v.custom<TasmiReport>(isReport),
});

const hifzSchema = v.object({
  /** Newest first. */
  sessions: v.pipe(
    listOf(sessionSchema),
    v.transform((sessions) => sessions.slice(0, SESSIONS_KEPT)),
  ),
  strengths: v.pipe(
    listOf(strengthSchema),
    v.transform((strengths) => strengths as ReviewStrength[]),
  ),
  lessons: listOf(lessonSchema),
  /** How each kind of revision went, by day number. */
  rev: v.fallback(v.pipe(v.custom<UnknownRecord>(isRecord), v.transform(revisionDays)), () => ({})),
  /** The portions that stumbled last, until that kind of revision goes without stumbling. */
  again: v.fallback(v.object({ recent: stumbled, old: stumbled }), () => ({})),
  /** The last portions of each kind of revision. */
  last: v.fallback(v.object({ recent: last, old: last }), () => ({})),
  at: orNull(progressSchema),
  /** Whether the data from before there were lessons has been migrated. */
  migrated: v.fallback(v.boolean(), false),
});
export type HifzState = v.InferOutput<typeof hifzSchema>;
export type RevisionMark = 'clean' | 'prompted' | 'stumbled';

export const parseHifz = (stored: unknown): HifzState => v.parse(hifzSchema, isRecord(stored) ? stored : {});

function revisionDays(stored: UnknownRecord): Record<string, v.InferOutput<typeof revised>> {
  const days = Object.entries(stored).flatMap(([day, marks]) => {
    const read = v.safeParse(revised, marks);
    const valid = /^\d+$/.test(day) && read.success && (read.output.recent || read.output.old);
    return valid ? [[day, read.output] as const] : [];
  });
  return Object.fromEntries(days);
}
