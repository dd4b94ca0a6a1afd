import type { I18n } from '@/core/text/i18n';
import { SURAHS } from './surahs';
import * as units from './units';
import { arabicNumber } from './words';

// The signs at an ayah: where a juz, a quarter of a hizb or a page begins, where a ruku ends, where to prostrate. Each
// has a short label for a chip and a sentence that explains it.

export type AyahMarkRow = {
  kind: 'juz' | 'hizb' | 'page' | 'sajdah' | 'ruku';
  label: string;
  say: string;
};

/** A ruku at its last ayah: its number in the surah and in the juz, and how many ayahs it has. */
export type RukuEnd = { n: number; of: number; count: number; inJuz: number; juz: number };

/** The end of a ruku as the mushaf writes it, around the letter ain. */
export type RukuMarkView = RukuEnd & { above: string; inside: string; below: string; say: string };

type Quarter = 1 | 2 | 3 | 4;

/** What begins at an ayah. */
export function ayahStarts(surah: number, ayah: number, { t, number }: I18n): AyahMarkRow[] {
  const rows: AyahMarkRow[] = [];
  const at = quarterAt(surah, ayah);
  if (at) {
    const { juz } = at;
    if (juz)
      rows.push({
        kind: 'juz',
        label: t('reader.start.juz', { n: number(juz) }),
        say: t('reader.say.juz', { n: number(juz), name: units.JUZ_NAMES[juz - 1].name }),
      });
    const n = number(at.hizb);
    rows.push({
      kind: 'hizb',
      label: t(`reader.start.hizb.${at.quarter}`, { n }),
      say: t(`reader.say.hizb.${at.quarter}`, { n }),
    });
  }
  const page = units.pageOf(surah, ayah);
  const [pageSurah, pageAyah] = units.PAGE_STARTS[page - 1];
  if (page > 1 && pageSurah === surah && pageAyah === ayah) {
    const n = number(page);
    rows.push({ kind: 'page', label: t('reader.start.page', { n }), say: t('reader.say.page', { n }) });
  }
  return rows;
}

/** Every sign of an ayah. */
export function ayahMarkRows(surah: number, ayah: number, i18n: I18n): AyahMarkRow[] {
  const rows = ayahStarts(surah, ayah, i18n);
  const sajdah = sajdahSay(surah, ayah, i18n);
  if (sajdah) rows.push({ kind: 'sajdah', label: i18n.t('reader.sajdah'), say: sajdah });
  const ruku = rukuMark(surah, ayah, i18n);
  if (ruku) rows.push({ kind: 'ruku', label: i18n.number(ruku.n), say: ruku.say });
  return rows;
}

/** The ruku that ends with this ayah. */
export function rukuMark(surah: number, ayah: number, { t, number, count }: I18n): RukuMarkView | null {
  const end = rukuEnds().get(key(surah, ayah));
  if (!end) return null;
  return {
    ...end,
    above: arabicNumber(end.n),
    inside: arabicNumber(end.count),
    below: arabicNumber(end.inJuz),
    say: t('reader.say.ruku', {
      n: number(end.n),
      of: number(end.of),
      surah: SURAHS[surah - 1].name,
      ayahs: count('ayah', end.count),
      inJuz: number(end.inJuz),
      juz: number(end.juz),
    }),
  };
}

/** What an ayah of prostration asks for; "" for every other one. */
export function sajdahSay(surah: number, ayah: number, { t }: I18n): string {
  if (!units.sajdahAt(surah, ayah)) return '';
  const differ = (surah === 22 && ayah === 77) || (surah === 38 && ayah === 24);
  return t(differ ? 'reader.say.sajdah.differ' : 'reader.say.sajdah');
}

/** Whether a quarter begins here, inside of a surah: at its first ayah the mushaf has no sign for it. */
export const opensQuarter = (surah: number, ayah: number) => ayah > 1 && !!quarterAt(surah, ayah);

export function quarterSay(surah: number, ayah: number, { t, number }: I18n): string {
  const at = quarterAt(surah, ayah);
  return at ? t(`reader.say.hizb.${at.quarter}`, { n: number(at.hizb) }) : '';
}

/** The quarter in which an ayah lies. */
export function hizbLabel(surah: number, ayah: number, { t, number }: I18n): string {
  const quarter = units.hizbQuarterOf(surah, ayah) - 1;
  return t(`reader.hizb.${((quarter % 4) + 1) as Quarter}`, { n: number(Math.floor(quarter / 4) + 1) });
}

function quarterAt(surah: number, ayah: number) {
  const quarter = quarterStarts().get(key(surah, ayah));
  if (quarter === undefined) return null;
  return {
    quarter: ((quarter % 4) + 1) as Quarter,
    hizb: Math.floor(quarter / 4) + 1,
    juz: quarter % 8 === 0 ? quarter / 8 + 1 : null,
  };
}

const key = (surah: number, ayah: number) => surah * 1000 + ayah;

const quarterStarts = once(
  () => new Map(units.HIZB_QUARTER_STARTS.map(([surah, ayah], quarter) => [key(surah, ayah), quarter])),
);

const rukuEnds = once(() => {
  const ends = new Map<number, RukuEnd>();
  const inJuz = new Map<number, number>();
  let n = 0;
  for (const [at, [surah, first]] of units.RUKU_STARTS.entries()) {
    const [nextSurah, nextFirst] = units.RUKU_STARTS[at + 1] ?? [];
    const last = nextSurah === surah ? nextFirst - 1 : SURAHS[surah - 1].ayahs;
    const juz = units.juzOf(surah, last);
    n = first === 1 ? 1 : n + 1;
    inJuz.set(juz, (inJuz.get(juz) ?? 0) + 1);
    ends.set(key(surah, last), {
      n,
      of: units.surahRukus(surah),
      count: last - first + 1,
      inJuz: inJuz.get(juz) as number,
      juz,
    });
  }
  return ends;
});

/** Pages look these tables up for each ayah. Each is built once, when first needed. */
function once<Made>(make: () => Made): () => Made {
  let made: Made | undefined;
  return () => (made ??= make());
}
