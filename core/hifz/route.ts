import * as v from 'valibot';
import { listOf } from '@/core/document/fields';
import { clamp } from '@/core/numbers';
import { surahName } from '@/core/player/texts';
import type { Portion } from '@/core/quran/units';
import type { I18n } from '@/core/text/i18n';
import { REVISION_KINDS, type RevisionKind } from './document';
import { rangeLabel } from './texts';

// Reads and writes the route parameters of lessons. A juz or a page is recited surah by surah, and a day has several
// parts, so a route also carries what comes next.

export type HifzUnit = {
  portions: Portion[];
  part: number;
  /** "juz:30", "page:604", or null. */
  unit: string | null;
  next: Portion | null;
};

/** A part of a day: to be learned, or recited from memory. */
export type DayPart = Portion & { kind: 'new' | RevisionKind; mode: 'learn' | 'tasmi' };
type DayParts = { parts: DayPart[]; part: number; current: DayPart | null; next: DayPart | null };

export type HifzParams = {
  surah?: string;
  from?: string;
  to?: string;
  portions?: string;
  part?: string;
  unit?: string;
  day?: string;
  dayPart?: string;
};

const portionsSchema = v.fallback(
  v.pipe(v.string(), v.parseJson(), listOf(v.tuple([v.number(), v.number(), v.number()]))),
  () => [],
);

const daySchema = v.fallback(
  v.pipe(
    v.string(),
    v.parseJson(),
    listOf(
      v.tuple([
        v.picklist(['new', ...REVISION_KINDS]),
        v.picklist(['learn', 'tasmi']),
        v.number(),
        v.number(),
        v.number(),
      ]),
    ),
  ),
  () => [],
);

const isPortion = ({ surah, from, to }: Portion) =>
  [surah, from, to].every(Number.isInteger) && surah >= 1 && surah <= 114 && from >= 1 && to >= from;

const partAt = (at: string | undefined, parts: readonly Portion[]) =>
  clamp(Number.parseInt(at ?? '', 10) || 0, 0, Math.max(0, parts.length - 1));

export function parseDay({ day, dayPart }: HifzParams): DayParts {
  const parts = v
    .parse(daySchema, day)
    .map(([kind, mode, surah, from, to]) => ({ kind, mode, surah, from, to }))
    .filter(isPortion);
  const part = partAt(dayPart, parts);
  return { parts, part, current: parts[part] ?? null, next: parts[part + 1] ?? null };
}

/** The route parameters of a part of the day. Empty if there is none. */
export function dayParams(parts: readonly DayPart[], part: number): HifzParams {
  if (!parts[part]) return {};
  return {
    ...portionParams(parts[part]),
    day: JSON.stringify(parts.map(({ kind, mode, surah, from, to }) => [kind, mode, surah, from, to])),
    dayPart: String(part),
  };
}

export const dayRoute = ({ mode }: DayPart) => `/hifz/${mode}` as const;

export const kindLabel = (kind: DayPart['kind'], { t }: I18n) => t(`hifz.today.${kind}`);

/** "Today · 2 of 3 · Recent". */
export const dayLine = ({ parts, part, current }: DayParts, i18n: I18n) =>
  current
    ? i18n.t('hifz.today.part', {
        n: i18n.number(part + 1),
        of: i18n.number(parts.length),
        kind: kindLabel(current.kind, i18n),
      })
    : '';

export const dayNextLabel = ({ next }: DayParts, i18n: I18n) =>
  next
    ? i18n.t('hifz.today.continue', { kind: kindLabel(next.kind, i18n), range: portionText(next, i18n) })
    : '';

export function parseUnit({ portions: stored, part: at, unit }: HifzParams): HifzUnit {
  const portions = v
    .parse(portionsSchema, stored)
    .map(([surah, from, to]) => ({ surah, from, to }))
    .filter(isPortion);
  const part = partAt(at, portions);
  return { portions, part, unit: unit ?? null, next: portions[part + 1] ?? null };
}

/** The route parameters of a portion of the unit. Empty if there is none. */
export function unitParams(
  { portions, unit }: Pick<HifzUnit, 'portions' | 'unit'>,
  part: number,
): HifzParams {
  const portion = portions[part];
  if (!portion) return {};
  return {
    ...portionParams(portion),
    portions: JSON.stringify(portions.map(({ surah, from, to }) => [surah, from, to])),
    part: String(part),
    unit: unit ?? '',
  };
}

/** The next part of the day, or else the next one of the unit on the same screen. Null if there is none. */
export function nextPart(params: HifzParams, screen: DayPart['mode'], i18n: I18n) {
  const day = parseDay(params);
  if (day.next) {
    return {
      label: dayNextLabel(day, i18n),
      href: { pathname: dayRoute(day.next), params: dayParams(day.parts, day.part + 1) },
    };
  }
  const unit = parseUnit(params);
  if (!unit.next) return null;
  return {
    label: i18n.t(screen === 'learn' ? 'hifz.learn.next' : 'hifz.next', {
      range: portionText(unit.next, i18n),
    }),
    href: { pathname: `/hifz/${screen}` as const, params: unitParams(unit, unit.part + 1) },
  };
}

export const portionParams = ({ surah, from, to }: Portion) => ({
  surah: String(surah),
  from: String(from),
  to: String(to),
});

export function unitLabel(unit: string | null, { t, number }: I18n): string {
  const [kind, n] = (unit ?? '').split(':');
  if (kind !== 'juz' && kind !== 'page') return '';
  return t(`hifz.${kind}`, { n: number(Number.parseInt(n, 10) || 0) });
}

/** "Juz 30 · part 2 of 3". */
export function partLine({ portions, part, unit }: HifzUnit, i18n: I18n): string {
  const label = unitLabel(unit, i18n);
  if (!label || portions.length < 2) return '';
  const { t, number } = i18n;
  return t('hifz.unit.part', { unit: label, n: number(part + 1), of: number(portions.length) });
}

/** "Al-Mulk · 1 to 5", or "Al-Baqara 255". */
export function portionText(portion: Portion, i18n: I18n): string {
  const { surah, from, to } = portion;
  if (from === to) return rangeLabel(portion, i18n);
  const { t, number } = i18n;
  return t('hifz.range', { surah: surahName(surah), from: number(from), to: number(to) });
}
