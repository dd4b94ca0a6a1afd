import type { HifzSettings } from '@/core/document/document';
import { clamp } from '@/core/numbers';
import { ayahsOf } from '@/core/player/range';
import type { Portion } from '@/core/quran/units';
import type { I18n } from '@/core/text/i18n';
import type { Stop } from './course';
import type { HifzParams } from './route';

// A drill practises chosen ayahs, outside the day's lesson.

/** Ayahs to practise, read from a route: those of `list`, or all from `from` to `to`. */
export type Drill = Portion & { ayahs: number[]; chosen: boolean };

/** Used if the route names no surah. */
const AL_MULK = 67;

/** Without `to` it is a single ayah, or with `toEnd` the rest of the surah. */
export function parseDrill({ surah, from, to, list }: HifzParams & { list?: string }, toEnd = false): Drill {
  const n = numberWithin(surah, AL_MULK, 1, 114);
  const count = ayahsOf(n);
  const first = numberWithin(from, 1, 1, count);
  const last = numberWithin(to, toEnd ? count : first, first, count);
  const named = (list ?? '').split(',').map((piece) => Number.parseInt(piece, 10));
  const ayahs = [...new Set(named.filter((ayah) => ayah >= first && ayah <= last))].sort((a, b) => a - b);
  const all = Array.from({ length: last - first + 1 }, (_, at) => first + at);
  return {
    surah: n,
    from: first,
    to: last,
    ayahs: ayahs.length > 0 ? ayahs : all,
    chosen: list !== undefined,
  };
}

/** Records how far the user has learned a surah. Never goes back within it. */
export function withLearnedUpTo(
  hifz: HifzSettings,
  { surah, chosen }: Drill,
  learned: readonly number[],
): HifzSettings {
  const before = hifz.learnedUpTo;
  const ayah = Math.max(0, ...learned);
  if (chosen || ayah === 0 || (before?.surah === surah && before.ayah >= ayah)) return hifz;
  return { ...hifz, learnedUpTo: { surah, ayah } };
}

/** Texts for the current ayah and for the pair that is joined after it. */
export function drillNotes(course: readonly Stop[], at: number, { t, number }: I18n) {
  const { kind, index } = course[at];
  const last = course[course.length - 1].index;
  const place = t('hifz.learn.step', { n: number(index + 1), of: number(last + 1) });
  const join = course[at + 1];
  if (kind !== 'ayah' || join?.kind !== 'join') return { place, next: null };
  const joined = { a: number(join.from), b: number(join.to) };
  const after = course.find((stop) => stop.index > index);
  const next = after
    ? t('hifz.learn.joinNote', { ...joined, next: number(after.from) })
    : `${t('listen.next')} · ${t('hifz.learn.joining', joined)}`;
  return { place, next };
}

function numberWithin(text: string | undefined, missing: number, min: number, max: number): number {
  return clamp(Number.parseInt(text ?? '', 10) || missing, min, max);
}
