import { SURAHS } from '@/core/quran/surahs';
import { JUZ_NAMES, juzOf, pageOf } from '@/core/quran/units';
import type { I18n } from '@/core/text/i18n';

// The 114 surahs as a list or a grid, under the juz in which they begin.

export type SurahTabRow = {
  number: number;
  numberText: string;
  name: string;
  arabic: string;
  revealed: 'makkah' | 'madinah';
  meta: string;
  metaJuz: string;
  /** Shorter, for the grid. */
  cellMeta: string;
  juz: number;
  page: number;
  label: string;
};

export type SurahGroup = { juz: number; heading: string; rows: SurahTabRow[] };

/** `span` is how many columns it takes. */
export type GridCell<Item> = { item: Item; span: 1 | 2 };

/** The Arabic name without the word for surah before it. */
export function surahArabicName(arabic: string): string {
  const [word] = arabic.split(' ', 1);
  const isSurah = word.replace(/[\u064b-\u0652\u0670]/g, '') === '\u0633\u0648\u0631\u0629';
  return isSurah && word !== arabic ? arabic.slice(word.length + 1) : arabic;
}

export function surahTabRows({ t, number, count }: I18n): SurahTabRow[] {
  return SURAHS.map((surah) => {
    const [juz, page] = [juzOf(surah.number, 1), pageOf(surah.number, 1)];
    const revealed = surah.revelation === 'Medinan' ? 'madinah' : 'makkah';
    const metaWith = (ayahs: string) =>
      t('qtab.row.meta', { meaning: surah.meaning, ayahs, page: number(page) });
    const meta = metaWith(count('ayah', surah.ayahs));
    const metaJuz = t('qtab.row.metaJuz', { meta, juz: number(juz) });
    const numberText = number(surah.number);
    return {
      number: surah.number,
      numberText,
      name: surah.name,
      arabic: surahArabicName(surah.arabic),
      revealed,
      meta,
      metaJuz,
      cellMeta: metaWith(number(surah.ayahs)),
      juz,
      page,
      label: [numberText, surah.name, t(`qtab.rev.${revealed}`), metaJuz].join('. '),
    };
  });
}

export const juzDivider = (juz: number, { t, number }: I18n) =>
  t('qtab.juz.divider', { juz: number(juz), name: JUZ_NAMES[juz - 1].name });

/** A juz in which no surah begins has no group. */
export function surahGroups(rows: readonly SurahTabRow[], i18n: I18n): SurahGroup[] {
  const groups: SurahGroup[] = [];
  for (const row of rows) {
    const last = groups.at(-1);
    if (last?.juz === row.juz) last.rows.push(row);
    else groups.push({ juz: row.juz, heading: juzDivider(row.juz, i18n), rows: [row] });
  }
  return groups;
}

/** Cuts a list into lines of a grid. Of an odd number of items the last one is twice as wide. */
export function gridLines<Item>(items: readonly Item[], columns: number): GridCell<Item>[][] {
  const lines: GridCell<Item>[][] = [];
  let left = 0;
  for (const [at, item] of items.entries()) {
    const span = at === items.length - 1 && at % 2 === 0 ? 2 : 1;
    if (left < span || lines.length === 0) {
      lines.push([]);
      left = columns;
    }
    lines.at(-1)?.push({ item, span });
    left -= span;
  }
  return lines;
}

export function inColumns<Item>(items: readonly Item[], count: number): Item[][] {
  const columns = Math.max(1, Math.floor(count));
  return Array.from({ length: Math.ceil(items.length / columns) }, (_, line) =>
    items.slice(line * columns, (line + 1) * columns),
  );
}
