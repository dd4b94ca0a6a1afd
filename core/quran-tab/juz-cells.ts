/*
 * Turns the table of juz starts into display-ready cells, each with translated texts, the place to
 * open and one joined label, and marks the cell that holds the active reading's current place.
 */
import type { Settings } from '@/core/document/document';
import { SURAHS } from '@/core/quran/surahs';
import { JUZ_NAMES, JUZ_STARTS, juzOf, pageOf } from '@/core/quran/units';
import type { I18n } from '@/core/text/i18n';
import { hasStarted, tabReading } from './readings';

export type JuzCell = {
  juz: number;
  numberText: string;
  kicker: string;
  arabic: string;
  name: string;
  start: string;
  /** Whether the active reading is in it. */
  here: boolean;
  hereText: string;
  surah: number;
  ayah: number;
  label: string;
};

/** The 30 juz, with the one in which the user reads. */
export function juzCells(settings: Settings, i18n: I18n): JuzCell[] {
  const { t, number } = i18n;
  const place = tabReading(settings, i18n);
  // Before anything is read, `tabReading` still yields a place, 1:1, so without this check juz 1
  // would be marked. null equals no juz number.
  const current = hasStarted(settings) ? juzOf(place.surah, place.ayah) : null;
  return JUZ_STARTS.map(([surah, ayah], at) => {
    const juz = at + 1;
    const { name, arabic } = JUZ_NAMES[at];
    const numberText = number(juz);
    const kicker = t('qtab.juz.kicker');
    const start = t('qtab.juz.start', {
      surah: SURAHS[surah - 1].name,
      ayah: number(ayah),
      page: number(pageOf(surah, ayah)),
    });
    const here = juz === current;
    const hereText = here ? t('qtab.juz.here') : '';
    // `filter(Boolean)` drops the empty `hereText`, so the label of the other cells doesn't end in
    // a stray separator.
    const label = [`${kicker} ${numberText}`, name, start, hereText].filter(Boolean).join('. ');
    return { juz, numberText, kicker, arabic, name, start, here, hereText, surah, ayah, label };
  });
}
