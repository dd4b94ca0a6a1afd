import type { Portion } from '@/core/quran/units';
import { type HifzState, REVISION_KINDS, type RevisionKind, type RevisionMark } from './document';
import { ayahsIn, coveredParts, mergePortions, unlearnedParts } from './portions';

// What was learned within a week is revised every day; all else in seven shares, so that each week goes over everything.

const RECENT_DAYS = 7;
const OLD_SHARES = 7;
const REVISION_DAYS_KEPT = 14;

type Log = Pick<HifzState, 'lessons' | 'again' | 'rev'>;

export type RevisionStatus = 'due' | 'again' | 'stumbled' | 'done' | 'none';

const isRecent = ({ mark, day }: Log['lessons'][number], today: number) =>
  mark !== 'known' && day <= today && today - day <= RECENT_DAYS;
const isOld = ({ mark, day }: Log['lessons'][number], today: number) =>
  mark === 'known' || today - day > RECENT_DAYS;

export const recentLessons = ({ lessons }: Pick<Log, 'lessons'>, today: number) =>
  lessons.filter((lesson) => isRecent(lesson, today));

const recentToday = (log: Pick<Log, 'lessons'>, today: number): Portion[] =>
  mergePortions(recentLessons(log, today));

/** Today's share of what was learned long ago. No portion is cut. */
export function oldToday({ lessons }: Pick<Log, 'lessons'>, today: number): Portion[] {
  const old = mergePortions(lessons.filter((lesson) => isOld(lesson, today)));
  if (old.length === 0) return [];
  const total = old.reduce((sum, portion) => sum + ayahsIn(portion), 0);
  let before = 0;
  const share = old.filter((portion) => {
    const its = Math.min(OLD_SHARES - 1, Math.floor((OLD_SHARES * before) / total));
    before += ayahsIn(portion);
    return its === modulo(today, OLD_SHARES);
  });
  return share.length > 0 ? share : [old[modulo(today, old.length)]];
}

/** What to revise today: first what stumbled last. */
export function revisionToday(log: Log, today: number, kind: RevisionKind): Portion[] {
  const again = againToday(log, today, kind);
  const base = kind === 'recent' ? recentToday(log, today) : oldToday(log, today);
  return [...again, ...base.flatMap((portion) => unlearnedParts(again, portion))];
}

export function revisionStatus(log: Log, today: number, kind: RevisionKind): RevisionStatus {
  const mark = log.rev[today]?.[kind];
  if (mark) return mark === 'stumbled' ? 'stumbled' : 'done';
  if (revisionToday(log, today, kind).length === 0) return 'none';
  const stumbled = log.again[kind];
  return stumbled && stumbled.day < today && againToday(log, today, kind).length > 0 ? 'again' : 'due';
}

/** All that is still to be revised today, what stumbled first. */
export function revisionsDue(log: Log, today: number): (Portion & { kind: RevisionKind })[] {
  const open = REVISION_KINDS.map((kind) => ({ kind, status: revisionStatus(log, today, kind) })).filter(
    ({ status }) => status !== 'done' && status !== 'none',
  );
  return [
    ...open.filter(({ status }) => status !== 'due'),
    ...open.filter(({ status }) => status === 'due'),
  ].flatMap(({ kind }) => revisionToday(log, today, kind).map((portion) => ({ ...portion, kind })));
}

/** Keeps how a day's revision went; `stumbled` names what has to be gone over again. */
export function withRevision(
  hifz: HifzState,
  day: number,
  kind: RevisionKind,
  mark: RevisionMark,
  stumbled: readonly Portion[] = [],
): HifzState {
  const kept = Object.entries(hifz.rev).filter(([each]) => day - Number(each) < REVISION_DAYS_KEPT);
  const rev = { ...Object.fromEntries(kept), [day]: { ...hifz.rev[day], [kind]: mark } };
  const portions = mergePortions(stumbled);
  if (mark === 'stumbled' && portions.length === 0) return { ...hifz, rev };
  const again = { ...hifz.again, [kind]: mark === 'stumbled' ? { day, portions } : undefined };
  return { ...hifz, rev, again };
}

function againToday({ again, lessons }: Log, today: number, kind: RevisionKind): Portion[] {
  const last = again[kind];
  if (!last || last.day > today) return [];
  return mergePortions(last.portions.flatMap((portion) => coveredParts(lessons, portion)));
}

const modulo = (n: number, by: number) => ((n % by) + by) % by;
