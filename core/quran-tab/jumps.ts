import { findJuz, findSurahs, type QuranGo, searchQuran } from '@/core/quran/search';
import { SURAHS } from '@/core/quran/surahs';
import { juzOf, pageOf } from '@/core/quran/units';
import { foldDigits } from '@/core/text/fold';
import type { I18n } from '@/core/text/i18n';
import type { JuzCell } from './juz-cells';
import type { SurahTabRow } from './surah-rows';

// The tab's search: places to jump to, and the lists filtered by the query.

export type TabJump = {
  key: string;
  kind: QuranGo['kind'];
  surah: number;
  ayah: number;
  /** Opens the reader page by page. */
  mode?: 'page';
  title: string;
  detail: string;
};

export const searchJumps = (query: string, i18n: I18n): TabJump[] =>
  searchQuran(query).goes.map((go) => jumpTo(go, i18n));

/** How many surahs that match are offered by their first page. */
const SURAHS_AS_PAGES = 12;

/** Finds pages: each place that matches the query becomes the page that it is on. */
export function searchPageJumps(query: string, i18n: I18n): TabJump[] {
  const places = searchQuran(query).goes.filter(({ kind }) => kind !== 'juz');
  const surahs = isNumber(query) ? [] : findSurahs(query).slice(0, SURAHS_AS_PAGES);
  const jumps = new Map<string, TabJump>();
  for (const { surah, ayah } of [...places, ...surahs.map((surah) => ({ surah, ayah: 1 }))]) {
    const jump = pageJump(surah, ayah, i18n);
    if (!jumps.has(jump.key)) jumps.set(jump.key, jump);
  }
  return [...jumps.values()];
}

export function searchSurahRows(rows: readonly SurahTabRow[], query: string): SurahTabRow[] {
  if (!query.trim()) return [...rows];
  return findSurahs(query).flatMap((surah) => rows.find(({ number }) => number === surah) ?? []);
}

export function searchJuzCells(cells: readonly JuzCell[], query: string): JuzCell[] {
  if (!query.trim()) return [...cells];
  const found = findJuz(query, (surah) => juzOf(surah, 1));
  return found.flatMap((juz) => cells.find((cell) => cell.juz === juz) ?? []);
}

export const isNumber = (query: string) => /^\d+$/.test(foldDigits(query).trim());

/** "Al-Baqara 2:255". */
export const ayahTitle = (surah: number, ayah: number, { t, number }: I18n) =>
  t('qtab.jump.ayah', { surah: SURAHS[surah - 1].name, ref: `${number(surah)}:${number(ayah)}` });

function jumpTo({ kind, surah, ayah, juz }: QuranGo, i18n: I18n): TabJump {
  const { t, number } = i18n;
  if (kind === 'page') return pageJump(surah, ayah, i18n);
  if (kind === 'ayah') {
    const detail = t('qtab.jump.ayah.detail', { page: number(pageOf(surah, ayah)) });
    return { key: `ayah:${surah}:${ayah}`, kind, surah, ayah, title: ayahTitle(surah, ayah, i18n), detail };
  }
  return {
    key: `juz:${juz}`,
    kind,
    surah,
    ayah,
    title: t('qtab.jump.juz', { juz: number(juz ?? 0) }),
    detail: t('qtab.jump.juz.detail', { surah: SURAHS[surah - 1].name, ayah: number(ayah) }),
  };
}

/** Opens the page of an ayah, at that ayah. */
function pageJump(surah: number, ayah: number, { t, number }: I18n): TabJump {
  const page = pageOf(surah, ayah);
  return {
    key: `page:${page}`,
    kind: 'page',
    surah,
    ayah,
    mode: 'page',
    title: t('qtab.jump.page', { page: number(page) }),
    detail: t('qtab.jump.page.detail', {
      surah: SURAHS[surah - 1].name,
      juz: number(juzOf(surah, ayah)),
    }),
  };
}
