/*
 * Describes one page of the mushaf for display, and lists a fixed set of often opened places with
 * their pages. A requested page is first forced into the valid range, then its portions supply the
 * texts and the place to open. Page numbers are looked up from surah and ayah, so the fixed list
 * stores no pages that could drift from the tables.
 */
import type { Settings } from '@/core/document/document';
import { clamp } from '@/core/numbers';
import { SURAHS } from '@/core/quran/surahs';
import { juzOf, PAGE_COUNT, pageOf, pagePortions } from '@/core/quran/units';
import type { I18n } from '@/core/text/i18n';

// The mushaf by its pages, and the places that people open most.

export type PageSideView = {
  page: number;
  pageText: string;
  kicker: string;
  /** The surahs and ayahs on the page. */
  on: string;
  juzLine: string;
  open: string;
  valueText: string;
  surah: number;
  ayah: number;
  mode: 'page';
};

export type OftenPlace = { key: string; surah: number; ayah: number; label: string; pageText: string };

/** A slider's value as a page. */
export const clampPage = (page: number) => clamp(Math.round(page) || 1, 1, PAGE_COUNT);

/**
 * Looks at `resume` alone, so stored readings without a resume place still give page 1.
 */
export const startPage = ({ quran }: Settings) =>
  quran.resume ? pageOf(quran.resume.surah, quran.resume.ayah) : 1;

export function pageSideView(at: number, { t, number }: I18n): PageSideView {
  // Everything below relies on a whole page within range. NaN and 0 are both falsy after rounding
  // and become 1.
  const page = clampPage(at);
  const pageText = number(page);
  const portions = pagePortions(page);
  // The first portion decides both the juz line and the place that opens: page 604 opens at 112:1,
  // though two more surahs follow on it.
  const { surah, from: ayah } = portions[0];
  return {
    page,
    pageText,
    kicker: t('qtab.page.kicker', { pages: number(PAGE_COUNT) }),
    on: portions
      .map(({ surah, from, to }) =>
        t(from === to ? 'qtab.page.portion.one' : 'qtab.page.portion', {
          surah: SURAHS[surah - 1].name,
          from: number(from),
          to: number(to),
        }),
      )
      .join(' · '),
    juzLine: t('qtab.page.juz', { juz: number(juzOf(surah, ayah)) }),
    open: t('qtab.page.open', { page: pageText }),
    valueText: t('qtab.jump.page', { page: pageText }),
    surah,
    ayah,
    mode: 'page',
  };
}

/** Ayat al-Kursi, the surahs of Friday and of the night, and the last juz. */
const OFTEN = [
  { surah: 2, ayah: 255, name: 'qtab.often.kursi' },
  { surah: 18, ayah: 1 },
  { surah: 36, ayah: 1 },
  { surah: 55, ayah: 1 },
  { surah: 56, ayah: 1 },
  { surah: 67, ayah: 1 },
  { surah: 78, ayah: 1, name: 'qtab.often.amma' },
] as const;

/**
 * Entries without a `name` key take the surah's own name, so 18:1 is labelled by its surah and
 * 2:255 by its translated text.
 */
export const oftenOpened = ({ t, number }: I18n): OftenPlace[] =>
  OFTEN.map(({ surah, ayah, ...often }) => ({
    key: `${surah}:${ayah}`,
    surah,
    ayah,
    label: 'name' in often ? t(often.name) : SURAHS[surah - 1].name,
    pageText: number(pageOf(surah, ayah)),
  }));
