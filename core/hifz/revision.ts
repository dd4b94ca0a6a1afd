import { HOUR_MS } from '@/core/numbers';
import { dayNumberOf } from '@/core/prayer/civil-date';
import { type Portion, portionAyahs } from '@/core/quran/units';
import {
  type HifzState,
  type LastRevision,
  REVISION_KINDS,
  type RevisionKind,
  type RevisionMark,
} from './document';
import { ayahsIn, coveredParts, mergePortions, overlap, partAfter, rukusOf, samePortion } from './portions';
import { KNOWN_AGE_DAYS, reportMark } from './records';

// What was learned within a week is revised every day. All else is gone over in rounds, from the first surah to the
// last, a seventh a day. A day goes on where the last revision ended: after days off, what has waited longest comes first.

const RECENT_DAYS = 7;
const ROUND_DAYS = 7;
const REVISION_DAYS_KEPT = 14;
const LONGEST_REVISION_MS = 4 * HOUR_MS;
/** About two pages. */
const LITTLE_AYAHS = 30;

type Log = Pick<HifzState, 'lessons' | 'again' | 'rev' | 'last'>;

export type RevisionStatus = 'due' | 'again' | 'stumbled' | 'done' | 'none';

const isRecent = ({ mark, day }: Log['lessons'][number], today: number) =>
  mark !== 'known' && day <= today && today - day <= RECENT_DAYS;
/** Also what was learned while the phone's clock was far ahead. */
const isOld = ({ mark, day }: Log['lessons'][number], today: number) =>
  mark === 'known' || Math.abs(today - day) > RECENT_DAYS;

export const recentLessons = ({ lessons }: Pick<Log, 'lessons'>, today: number) =>
  lessons.filter((lesson) => isRecent(lesson, today));

/** What to revise today. What stumbled last comes first, merged with the parts beside it. */
export function revisionToday(log: Log, today: number, kind: RevisionKind): Portion[] {
  const again = stumbledToday(log, today, kind);
  const share = shareOn(log, today, kind).portions.flatMap((portion) => coveredParts(log.lessons, portion));
  const first = mergePortions([...again, ...share]).filter((portion) => overlapsAny(again, portion));
  return [...first, ...share.filter((portion) => !overlapsAny(first, portion))];
}

export function revisionStatus(log: Log, today: number, kind: RevisionKind): RevisionStatus {
  // After a flight west a day comes again, and it is the later day that was revised last.
  const mark = log.rev[today]?.[kind] && log.rev[log.last[kind]?.day ?? today]?.[kind];
  if (mark) return mark === 'stumbled' ? 'stumbled' : 'done';
  if (revisionToday(log, today, kind).length === 0) return 'none';
  const stumbled = log.again[kind];
  return stumbled && stumbled.day < today && stumbledToday(log, today, kind).length > 0 ? 'again' : 'due';
}

/** Everything left to revise today, what stumbled first. */
export function revisionsDue(log: HifzState, today: number): (Portion & { kind: RevisionKind })[] {
  const open = REVISION_KINDS.map((kind) => ({ kind, status: revisionStatus(log, today, kind) })).filter(
    ({ status }) => status !== 'done' && status !== 'none',
  );
  return [
    ...open.filter(({ status }) => status !== 'due'),
    ...open.filter(({ status }) => status === 'due'),
  ].flatMap(({ kind }) => {
    const parts = revisionToday(log, today, kind);
    const done = revisedSoFar(log, today, kind, parts).length;
    return parts.slice(done).map((portion) => ({ ...portion, kind }));
  });
}

/** A revision that goes on past midnight belongs to the evening. One that was left overnight belongs to the new day. */
export const revisionDay = (begunAt: Date, endedAt: Date) =>
  dayNumberOf(Number(endedAt) - Number(begunAt) < LONGEST_REVISION_MS ? begunAt : endedAt);

/** How the first parts went of a day's revision that was left before its end. */
export function revisedSoFar(
  { rev, lessons, sessions }: Pick<HifzState, 'rev' | 'lessons' | 'sessions'>,
  day: number,
  kind: RevisionKind,
  parts: readonly Portion[],
): RevisionMark[] {
  const marks: RevisionMark[] = [];
  if (rev[day]?.[kind]) return marks;
  const reports = sessions
    .map(({ report }) => report)
    .filter(({ at, reached, range }) => dayNumberOf(new Date(at)) === day && reached >= range.to);
  for (const part of parts.slice(0, -1)) {
    const its = reports.filter(({ range }) => samePortion(range, part));
    // The first recitation of what was learned on the same day belongs to its lesson.
    if (lessons.some((lesson) => lesson.day === day && samePortion(lesson, part))) its.pop();
    if (its.length === 0) break;
    marks.push(reportMark(its[0]));
  }
  return marks;
}

/**
 * Records the result of a day's revision. `stumbled` lists what has to be repeated. A revision that was left overnight
 * is the share of the day on which it was begun: that of the new day may be larger.
 */
export function withRevision(
  hifz: HifzState,
  day: number,
  kind: RevisionKind,
  mark: RevisionMark,
  stumbled: readonly Portion[] = [],
  begunOn = day,
): HifzState {
  const kept = Object.entries(hifz.rev).filter(([each]) => day - Number(each) < REVISION_DAYS_KEPT);
  const rev = { ...Object.fromEntries(kept), [day]: { ...hifz.rev[day], [kind]: mark } };
  const planned = hifz.rev[day]?.[kind] ? day : begunOn;
  const { upTo } = shareOn(hifz, planned, kind);
  const last = { ...hifz.last, [kind]: { day, portions: revisionToday(hifz, planned, kind), upTo } };
  if (mark === 'stumbled' && stumbled.length === 0) return { ...hifz, rev, last };
  const before = hifz.again[kind];
  // After a flight west it is the day before again. What stumbled on the later day wasn't revised on this one.
  const later = before?.day === day + 1 ? before : { day, portions: [] };
  const portions = mergePortions([...later.portions, ...(mark === 'stumbled' ? stumbled : [])]);
  const again = { ...hifz.again, [kind]: portions.length > 0 ? { day: later.day, portions } : undefined };
  return { ...hifz, rev, last, again };
}

/** The day's share of revision, without what stumbled. Once done it stays the same, whatever is learned on that day. */
function shareOn(log: Log, day: number, kind: RevisionKind): Pick<LastRevision, 'portions' | 'upTo'> {
  const last = log.last[kind];
  if (last && log.rev[day]?.[kind]) return last;
  if (kind === 'recent') return { portions: mergePortions(recentLessons(log, day)) };
  const portions = oldShare(log, day);
  const end = portions.at(-1);
  return { portions, upTo: end ? { surah: end.surah, ayah: end.to } : last?.upTo };
}

function oldShare(log: Log, today: number): Portion[] {
  const old = oldPortions(log, today);
  const usual = portionAyahs(old) / ROUND_DAYS;
  const ahead = old.flatMap((portion) => partAfter(portion, log.last.old?.upTo));
  const round = ahead.length > 0 ? ahead : old;
  // Each day off in the last week adds a little, and the days that the round still takes share it evenly.
  const pace = usual * (1 + daysOff(log, today) / (ROUND_DAYS - 1));
  const left = portionAyahs(round);
  const share = left / Math.max(1, Math.round(left / pace));
  const room = fullestDay(usual) - portionAyahs(stumbledToday(log, today, 'old'));
  return firstParts(round, usual, Math.min(share, room), room);
}

/** No day has more to revise than two usual ones, unless that is little. */
const fullestDay = (usual: number) => Math.max(LITTLE_AYAHS, 2 * usual);

/**
 * Takes about `ayahs` ayahs from the beginning, in whole portions. Those longer than a usual day are split into
 * rukus.
 */
function firstParts(portions: readonly Portion[], usual: number, ayahs: number, most = ayahs): Portion[] {
  const taken: Portion[] = [];
  let sum = 0;
  for (const part of portions.flatMap((portion) => (ayahsIn(portion) > usual ? rukusOf(portion) : portion))) {
    const its = ayahsIn(part);
    if (sum > 0 && (sum + its / 2 > ayahs || sum + its > most)) break;
    taken.push(part);
    sum += its;
  }
  return mergePortions(taken);
}

/** Leaves out what was marked as known today, so that a share that may have begun doesn't change. */
function oldPortions({ lessons }: Log, today: number): Portion[] {
  const old = lessons.filter((lesson) => isOld(lesson, today));
  const before = old.filter(({ mark, day }) => mark !== 'known' || day !== today - KNOWN_AGE_DAYS);
  return mergePortions(before.length > 0 ? before : old);
}

/** The days of the last week on which nothing old was revised, from the first revision on. */
function daysOff({ rev }: Log, today: number): number {
  const revised = Object.keys(rev).filter((day) => rev[day].old && Number(day) < today);
  const first = Math.max(today - ROUND_DAYS, Math.min(today, ...revised.map(Number)));
  return today - first - revised.filter((day) => Number(day) >= first).length;
}

/**
 * What to repeat today. Old portions fill no more than half a day: the round goes on beside them, and comes to the
 * rest again.
 */
function stumbledToday(log: Log, today: number, kind: RevisionKind): Portion[] {
  const last = log.again[kind];
  if (!last || last.day > today) return [];
  const portions = mergePortions(last.portions.flatMap((portion) => coveredParts(log.lessons, portion)));
  if (kind === 'recent') return portions;
  const usual = portionAyahs(oldPortions(log, today)) / ROUND_DAYS;
  return firstParts(portions, usual, fullestDay(usual) / 2);
}

const overlapsAny = (portions: readonly Portion[], portion: Portion) =>
  portions.some((each) => overlap(each, portion));
