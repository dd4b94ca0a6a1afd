import type { Settings } from '@/core/document/document';
import { SURAHS } from '@/core/quran/surahs';
import * as units from '@/core/quran/units';
import type { I18n } from '@/core/text/i18n';

/** The marks in the margin of an ayah. A ruku that opens its surah has none. */
export function ayahMarks(surah: number, ayah: number) {
  const ruku = startingAt(units.RUKU_STARTS, surah, ayah);
  const quarter = startingAt(units.HIZB_QUARTER_STARTS, surah, ayah);
  return {
    ruku:
      ruku && ayah > 1 ? { n: ruku - units.rukuOf(surah, 1) + 1, of: units.surahRukus(surah) } : undefined,
    quarter: quarter
      ? {
          hizb: Math.ceil(quarter / 4),
          quarter: ((quarter - 1) % 4) + 1,
          juz: startingAt(units.JUZ_STARTS, surah, ayah),
        }
      : undefined,
    sajdah: units.sajdahAt(surah, ayah),
  };
}

/** The number of the unit that begins at an ayah. */
const startingAt = (starts: units.Starts, surah: number, ayah: number) =>
  starts.findIndex(([s, a]) => s === surah && a === ayah) + 1 || undefined;

/** Names the ruku and the hizb that begin at an ayah, and its prostration; "" for what there isn't. */
export function markWords(surah: number, ayah: number, { t, number }: Pick<I18n, 't' | 'number'>) {
  const { ruku, quarter, sajdah } = ayahMarks(surah, ayah);
  const hizb = quarter && t(`quran.mark.quarter.${quarter.quarter as 1}`, { n: number(quarter.hizb) });
  return {
    ruku: ruku ? t('quran.mark.ruku', { n: number(ruku.n), of: number(ruku.of) }) : '',
    hizb: hizb && quarter.juz ? t('quran.mark.juz', { n: number(quarter.juz), hizb }) : (hizb ?? ''),
    sajdah: sajdah ? t('quran.mark.sajdah') : '',
  };
}

/** Names the place to continue reading from, or "" before the first one. */
export function continueLabel({ quran: { resume } }: Settings, { t, number }: I18n): string {
  const surah = resume && SURAHS[resume.surah - 1];
  return surah ? t('quran.continue', { surah: surah.name, ref: refOf(resume, number) }) : '';
}

/** The bookmarks, the newest first. */
export const bookmarkRows = ({ quran }: Settings, { t, number, date }: I18n) =>
  quran.bookmarks.toReversed().map(({ at, ...place }) => {
    const { name, arabic } = SURAHS[place.surah - 1];
    const ref = refOf(place, number);
    const label = t('quran.bookmark.row', { surah: name, ref });
    return { ...place, name, arabic, ref, label, date: date(new Date(at)) };
  });

const refOf = ({ surah, ayah }: { surah: number; ayah: number }, number: I18n['number']) =>
  `${number(surah)}:${number(ayah)}`;
