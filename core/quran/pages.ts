import { clamp } from '@/core/numbers';
import type { I18n } from '@/core/text/i18n';
import { hizbLabel } from './signs';
import { SURAHS } from './surahs';
import * as units from './units';

// The pages of the Madinah mushaf and the juz, by number. A number outside of them gives the nearest.

export const clampPage = (page: number) => upTo(page, units.PAGE_COUNT);

/** The first ayah of a page. */
export const pageStart = (page: number): units.AyahRef => ref(units.PAGE_STARTS[clampPage(page) - 1]);

export const juzStart = (juz: number): units.AyahRef => ref(units.JUZ_STARTS[upTo(juz, units.JUZ_COUNT) - 1]);

export function pageLabel(page: number, { t, number }: I18n): string {
  const { surah, ayah } = pageStart(page);
  return t('reader.page.label', {
    page: number(clampPage(page)),
    surah: SURAHS[surah - 1].name,
    juz: number(units.juzOf(surah, ayah)),
  });
}

/** The ayahs on a page: "Al-Jaathiya 33–37 · Al-Ahqaf 1–5". */
export const pageHolds = (page: number, { t, number }: I18n): string =>
  units
    .pagePortions(clampPage(page))
    .map(({ surah, from, to }) =>
      t(from === to ? 'reader.portion.one' : 'reader.portion', {
        surah: SURAHS[surah - 1].name,
        from: number(from),
        to: number(to),
      }),
    )
    .join(' · ');

/** The page alone, or the two that lie open beside each other. */
export function spreadPages(page: number, two: boolean): number[] {
  const at = clampPage(page);
  if (!two) return [at];
  const right = at % 2 ? at : at - 1;
  return right < units.PAGE_COUNT ? [right, right + 1] : [right];
}

/** Where an ayah lies: "Juz 3 · Hizb 5 ¼ · P. 42". */
export const placeLine = (surah: number, ayah: number, i18n: I18n, page?: number): string =>
  i18n.t('reader.place', {
    juz: i18n.number(units.juzOf(surah, ayah)),
    hizb: hizbLabel(surah, ayah, i18n),
    page: i18n.number(page || units.pageOf(surah, ayah)),
  });

const ref = ([surah, ayah]: readonly [number, number]) => ({ surah, ayah });
const upTo = (n: number, last: number) => clamp(Math.trunc(n) || 1, 1, last);
