import type { HIFZ_BUDGETS, HifzSpacing } from '@/core/document/terms';
import type { HifzState, ReviewStrength } from '@/core/hifz/document';
import { ayahsIn, samePortion } from '@/core/hifz/portions';
import { keepSession } from '@/core/hifz/records';
import type { TasmiReport } from '@/core/hifz/report';
import type { Portion } from '@/core/quran/units';

// Review by boxes: what is recited clean waits longer each time. The lessons' own revision doesn't need it; it is for
// plans that weigh the day's minutes.

/** After how many days a clean portion comes back, by the box that it has reached. */
export const REVIEW_TABLES: Record<HifzSpacing, readonly number[]> = {
  close: [1, 1, 2, 4, 7, 14],
  standard: [1, 2, 4, 7, 14, 30],
  wide: [1, 3, 7, 14, 30, 60],
};
export const MAX_BOX = REVIEW_TABLES.standard.length - 1;

export function strengthAfter(
  before: ReviewStrength | null,
  report: TasmiReport,
  today: number,
  table = REVIEW_TABLES.standard,
): ReviewStrength {
  const { surah, from, to } = report.range;
  const now = before ?? { surah, from, to, box: 0, due: today, lastAt: 0, sessions: 0 };
  const [box, wait] = reviewed(now.box, report, table);
  return { ...now, box, due: today + wait, lastAt: report.at, sessions: now.sessions + 1 };
}

function reviewed(
  box: number,
  { reached, range, corrected, prompted, promptWeight }: TasmiReport,
  table: readonly number[],
): [box: number, wait: number] {
  const waits = (at: number) => table[Math.min(at, MAX_BOX)];
  const weight = promptWeight ?? prompted;
  if (reached < range.to) return [box, 0];
  if (corrected > 0) return [Math.max(0, box - 1), 1];
  if (weight >= 1) return [box, 1];
  if (weight > 0) return [box, Math.max(1, Math.floor(waits(box) / 2))];
  const up = Math.min(box + 1, MAX_BOX);
  return [up, waits(up)];
}

export const dueToday = (strengths: readonly ReviewStrength[], today: number) =>
  strengths
    .filter(({ due }) => due <= today)
    .sort((a, b) => a.due - b.due || a.box - b.box || a.surah - b.surah || a.from - b.from);

export const nextDue = (strengths: readonly ReviewStrength[], today: number): ReviewStrength | null =>
  strengths.filter(({ due }) => due > today).sort((a, b) => a.due - b.due || a.box - b.box)[0] ?? null;

/** Keeps a report, and moves its portion to the box that it has earned. */
export function recordSession(
  hifz: HifzState,
  report: TasmiReport,
  today: number,
  table = REVIEW_TABLES.standard,
): HifzState {
  const before = hifz.strengths.find((strength) => samePortion(strength, report.range)) ?? null;
  const others = hifz.strengths.filter((strength) => strength !== before);
  const strengths = [...others, strengthAfter(before, report, today, table)];
  return { ...keepSession(hifz, report), strengths };
}

const LEARN_MINUTES_PER_AYAH = 2;
const REVIEW_MINUTES_PER_AYAH = 0.4;

type NewPart = Portion & { kind: 'new'; mode: 'learn'; minutes: number };
type ReviewPart = Portion &
  Pick<ReviewStrength, 'box' | 'due' | 'lastAt'> & {
    kind: 'recent' | 'old';
    mode: 'tasmi';
    minutes: number;
  };

export type DaySessionPlan = {
  parts: (NewPart | ReviewPart)[];
  minutes: number;
  budget: number;
  /** The old part, when the day had no room for it. */
  carried: ReviewPart | null;
};

type DayInput = {
  strengths: readonly ReviewStrength[];
  today: number;
  learnedUpTo: { surah: number; ayah: number } | null;
  newAyahs: number;
  /** Minutes a day; 0 for as many as it takes. */
  budget: (typeof HIFZ_BUDGETS)[number];
  ayahCount: (surah: number) => number;
};

/** Plans a day: new ayahs, a portion that is still weak and one that is known well, within the day's minutes. */
export function buildDaySession(input: DayInput): DaySessionPlan {
  const { strengths, today, budget } = input;
  const [recent] = strengths
    .filter(({ due }) => due <= today)
    .sort((a, b) => b.lastAt - a.lastAt || a.box - b.box);
  const [old] = strengths
    .filter((strength) => strength !== recent)
    .sort((a, b) => b.box - a.box || a.lastAt - b.lastAt);
  const fresh = newPart(input);
  const kept = [...(fresh ? [fresh] : []), ...(recent ? [reviewPart('recent', recent)] : [])];
  const last = old ? reviewPart('old', old) : null;
  const all = last ? [...kept, last] : kept;
  const carried = budget > 0 && minutesOf(all) > budget && all.length > 1 ? last : null;
  const parts = carried ? kept : all;
  return { parts, minutes: minutesOf(parts), budget, carried };
}

function newPart({ learnedUpTo, newAyahs, ayahCount }: DayInput): NewPart | null {
  if (!learnedUpTo) return null;
  const { surah, ayah } = learnedUpTo;
  const count = ayahCount(surah);
  if (ayah >= count) return null;
  const portion = { surah, from: ayah + 1, to: Math.min(count, ayah + Math.max(1, newAyahs)) };
  return { kind: 'new', mode: 'learn', ...portion, minutes: minutesFor(portion, LEARN_MINUTES_PER_AYAH) };
}

function reviewPart(kind: ReviewPart['kind'], strength: ReviewStrength): ReviewPart {
  const { surah, from, to, box, due, lastAt } = strength;
  const minutes = minutesFor(strength, REVIEW_MINUTES_PER_AYAH);
  return { kind, mode: 'tasmi', surah, from, to, minutes, box, due, lastAt };
}

const minutesFor = (portion: Portion, each: number) => Math.max(1, Math.round(ayahsIn(portion) * each));
const minutesOf = (parts: readonly { minutes: number }[]) =>
  parts.reduce((sum, { minutes }) => sum + minutes, 0);
