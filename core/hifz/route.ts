import * as v from 'valibot';
import { listOf } from '@/core/document/fields';
import { surahName } from '@/core/player/texts';
import type { Portion } from '@/core/quran/units';
import type { I18n } from '@/core/text/i18n';

// A juz or a page is recited surah by surah. What comes after a portion travels in the address of its screen.

export type HifzUnit = {
  portions: Portion[];
  part: number;
  /** "juz:30", "page:604", or null. */
  unit: string | null;
  next: Portion | null;
};

export type HifzParams = {
  surah?: string;
  from?: string;
  to?: string;
  portions?: string;
  part?: string;
  unit?: string;
};

const portionsSchema = v.fallback(
  v.pipe(v.string(), v.parseJson(), listOf(v.tuple([v.number(), v.number(), v.number()]))),
  () => [],
);

export function parseUnit({ portions: stored, part: at, unit }: HifzParams): HifzUnit {
  const portions = v
    .parse(portionsSchema, stored)
    .map(([surah, from, to]) => ({ surah, from, to }))
    .filter(({ surah, from, to }) => surah >= 1 && surah <= 114 && from >= 1 && to >= from);
  const part = Math.min(Math.max(Number.parseInt(at ?? '', 10) || 0, 0), Math.max(0, portions.length - 1));
  return { portions, part, unit: unit ?? null, next: portions[part + 1] ?? null };
}

/** The address of a portion of the unit; empty where there is none. */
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

export const portionText = ({ surah, from, to }: Portion, { t, number }: I18n) =>
  t('hifz.range', { surah: surahName(surah), from: number(from), to: number(to) });
