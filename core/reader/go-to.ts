import { surahName } from '@/core/player/texts';
import { searchQuran } from '@/core/quran/search';
import { type AyahRef, juzOf, PAGE_COUNT, pageOf } from '@/core/quran/units';
import type { I18n } from '@/core/text/i18n';

type GoToRow = { key: string; title: string; detail: string; to: AyahRef; isSurah: boolean };

const MAX_SURAHS = 6;

/** The places that match the typed text. Null if nothing was typed. */
export function goToRows(typed: string, { t, number }: I18n): GoToRow[] | null {
  if (!typed.trim()) return null;
  const { goes, surahs } = searchQuran(typed);
  const where = ({ surah, ayah }: AyahRef) => ({
    page: number(pageOf(surah, ayah)),
    juz: number(juzOf(surah, ayah)),
  });
  const jumps = goes.map(({ kind, surah, ayah, page = 0, juz = 0 }): GoToRow => {
    const to = { surah, ayah };
    const name = surahName(surah);
    const words = {
      ayah: {
        title: t('reader.ref', { surah: name, ref: `${number(surah)}:${number(ayah)}` }),
        detail: t('reader.r2.goto.ayah', { ayah: number(ayah), ...where(to) }),
      },
      page: { title: t('reader.r2.goto.page', { n: number(page) }), detail: name },
      juz: { title: t('reader.r2.goto.juz', { n: number(juz) }), detail: name },
    };
    return { key: `${kind}.${surah}:${ayah}`, to, isSurah: false, ...words[kind] };
  });
  const found = surahs.slice(0, MAX_SURAHS).map((surah): GoToRow => {
    const to = { surah, ayah: 1 };
    return {
      key: String(surah),
      title: surahName(surah),
      detail: t('reader.r2.goto.surah', where(to)),
      to,
      isSurah: true,
    };
  });
  // A number alone is a surah's: pages have a field of their own.
  return goes[0]?.kind === 'page' ? [...found, ...jumps] : [...jumps, ...found];
}

/** The typed page number, or null if there is no such page. */
export function typedPage(typed: string): number | null {
  const page = Number.parseInt(typed, 10);
  return page >= 1 && page <= PAGE_COUNT ? page : null;
}
